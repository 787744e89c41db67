import { findHomework } from '../flows/findHomework.mjs'
import { root } from '../scripts/packages.mjs'
import { openPhone, signIn, swipeOn, watchLongTasks } from './phone.mjs'

const TITLE = '期中综合复习'
const PLAYER = '[data-page="pages/templates/templateEnglish"]'
const PAGES = `${PLAYER} .player-pages > .swiper-wrapper`
const GROUP = `${PAGES} > :not([inert])`
const CHANGES = 50
const NUMBERS = `${PLAYER} .player-numbers`

/** From the tap on the homework until its first question can be read and answered. */
const open = page =>
  page.getByRole('button', { name: TITLE }).evaluate(async (card, group) => {
    const start = performance.now()
    card.click()
    while (!document.querySelector(`${group} .question`)) await new Promise(requestAnimationFrame)
    return performance.now() - start
  }, PAGES)

/** Swipes to the next group. */
async function change(page, devtools) {
  const y = await page.evaluate(group => {
    const place = document.querySelector(`${group} :is(.single, .split-article, .media-audio)`)
    const { top, bottom } = place.getBoundingClientRect()
    return (top + bottom) / 2
  }, GROUP)
  return swipeOn(page, devtools, y, NUMBERS)
}

/** A homework of 100 groups, as far as its first 50. */
export async function playLongTest(browser, address) {
  const { page, devtools } = await openPhone(browser)
  await signIn(page, address)
  await findHomework(page, TITLE)
  const opening = await open(page)
  const longTasks = await watchLongTasks(page)
  // Waits until the page has slid in: before that a swipe would move the page below.
  await page.locator(NUMBERS).tap({ trial: true })
  const changes = []
  while (changes.length < CHANGES) changes.push(await change(page, devtools))
  const tasks = await longTasks()
  await page.context().close()
  return { opening, changes, longTasks: tasks }
}

/** The same swipes through as many slides with nothing in them: what this machine needs for the carousel alone. */
export async function playBareCarousel(browser) {
  const { page, devtools } = await openPhone(browser)
  await page.setContent(`
    <b>1</b>
    <div class="swiper" style="height: 80vh">
      <div class="swiper-wrapper">${'<div class="swiper-slide"></div>'.repeat(CHANGES + 1)}</div>
    </div>`)
  for (const file of ['css', 'js']) {
    const path = `${root}/node_modules/swiper/swiper-bundle.min.${file}`
    await (file === 'css' ? page.addStyleTag({ path }) : page.addScriptTag({ path }))
  }
  await page.evaluate(() => {
    const head = document.querySelector('b')
    const showNumber = ({ activeIndex }) => (head.textContent = activeIndex + 1)
    new Swiper('.swiper', {
      speed: 260,
      longSwipesRatio: 0.1,
      threshold: 6,
      on: { transitionEnd: showNumber },
    })
  })
  const longTasks = await watchLongTasks(page)
  const changes = []
  while (changes.length < CHANGES) changes.push(await swipeOn(page, devtools, 400, 'b'))
  const tasks = await longTasks()
  await page.context().close()
  return { changes, longTasks: tasks }
}
