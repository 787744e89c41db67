/*
 * Runs four measurements and turns their raw numbers into labelled figures. Each has a phone of
 * its own, and they follow one another, since side by side they would slow each other down.
 * bench/run.mjs looks up earlier figures by label, so the two labels that hold a count find theirs
 * only while the count stays the same.
 */
import { scrollErrorBook } from './errorBook.mjs'
import { inKilobytes, inMilliseconds, middle } from './figures.mjs'
import { typeFormulas } from './formulas.mjs'
import { scrollHomework } from './homeworkList.mjs'
import { clearBoards } from './wordGame.mjs'

/** How long lists scroll, formulas are typed and cards fly on a slow phone. */
export async function measureRooms(browser, address) {
  const homework = await scrollHomework(browser, address)
  const wrong = await scrollErrorBook(browser, address)
  const formulas = await typeFormulas(browser, address)
  // Times in milliseconds: a frame that stood for 50 fills three places at 60 a second, so two are
  // missing; one of 16.7 or less adds 0.
  const frames = await clearBoards(browser, address)
  /** Frames that are missing at 60 a second. */
  const dropped = frames.reduce((sum, time) => sum + Math.max(0, Math.round((time * 60) / 1000) - 1), 0)
  return {
    [`tasks over 50 ms while ${homework.count} homeworks scroll by`]: homework.longTasks.length,
    [`tasks over 50 ms while ${wrong.count} wrong questions scroll by`]: wrong.longTasks.length,
    'from a finished homework to its report': inMilliseconds(homework.opening),
    'what the first formulas load, fonts and keyboard included': inKilobytes(formulas.size),
    'from the tap on a blank to its keyboard': inMilliseconds(formulas.opening),
    'a key of it': inMilliseconds(middle(formulas.typing)),
    'frames dropped in a word game of 12 pairs': dropped,
  }
}
