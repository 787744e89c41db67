/*
 * Collects figures on a pupil's way into the app and on a long test, as an object of labels and
 * ready-made texts. Each walk is made several times and the middle value counts, so one slow run
 * does not shift the result. Some times are also divided by those of bare pages or empty slides on
 * the same machine. bench/run.mjs finds earlier figures by their label, so a changed label loses
 * its comparison.
 */
import { inKilobytes, inMilliseconds, middle, times } from './figures.mjs'
import { playBareCarousel, playLongTest } from './longTest.mjs'
import { openBarePage, walkIn } from './weakNetwork.mjs'

const VISITS = 3
/**
 * The keys must be the names under which `walkIn` stores its steps.
 */
const WAYS = {
  login: 'the login page',
  home: 'the homework on the home page',
  question: 'the first question',
}

/** How long every pupil waits on a weak network, with an old web view too, and how a test feels on a slow phone. */
export async function measureEntrance(browser, address) {
  const figures = {}
  const visits = []
  const oldVisits = []
  const bare = []
  // The three kinds take turns, so a slow spell of the machine is less likely to touch one alone.
  for (let visit = 0; visit < VISITS; visit++) {
    visits.push(await walkIn(browser, address))
    oldVisits.push(await walkIn(browser, address, true))
    bare.push(await openBarePage(browser))
  }
  for (const [way, goal] of Object.entries(WAYS)) {
    const time = middle(visits.map(visit => visit[way].time))
    figures[`${goal}, on a weak network`] = inMilliseconds(time)
    figures[`${goal}, in an old web view`] = inMilliseconds(middle(oldVisits.map(visit => visit[way].time)))
    // With 6000 ms against 2500 ms for the bare page this reads 2.40 ×.
    figures[`${goal}, in pages with nothing but 100 kB`] = times(time, middle(bare))
    figures[`${goal}, scripts and styles on the way`] = inKilobytes(
      middle(visits.map(visit => visit[way].bytes)),
    )
    figures[`${goal}, scripts and styles of an old web view`] = inKilobytes(
      middle(oldVisits.map(visit => visit[way].bytes)),
    )
  }

  const test = await playLongTest(browser, address)
  const carousel = await playBareCarousel(browser)
  figures['first of 100 questions, on a slow phone'] = inMilliseconds(test.opening)
  figures['next question, its slide of 260 ms included'] = inMilliseconds(middle(test.changes))
  figures['next question, in changes of empty slides'] = times(middle(test.changes), middle(carousel.changes))
  figures['tasks over 50 ms in 50 changes'] = test.longTasks.length
  figures['tasks over 50 ms in 50 changes of empty slides'] = carousel.longTasks.length
  return figures
}
