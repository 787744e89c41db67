import { findHomework } from '../flows/findHomework.mjs'
import { root } from '../scripts/packages.mjs'
import { openPhone, signIn, swipeOn, watchLongTasks } from './phone.mjs'

const TITLE = '期中综合复习'
const PLAYER = '[data-page="pages/templates/templateEnglish"]'
const PAGES = `${PLAYER} .player-pages > .swiper-wrapper`
const GROUP = `${PAGES} > :not([inert])`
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

/** What the page keeps; left out is machine code, which the engine goes on making for a long time. */
async function memory(devtools) {
  const chunks = []
  const add = ({ chunk }) => chunks.push(chunk)
  await devtools.send('HeapProfiler.collectGarbage')
  devtools.on('HeapProfiler.addHeapSnapshotChunk', add)
  await devtools.send('HeapProfiler.takeHeapSnapshot')
  devtools.off('HeapProfiler.addHeapSnapshotChunk', add)
  const { snapshot, nodes: records } = JSON.parse(chunks.join(''))
  const { node_fields: fields, node_types: types } = snapshot.meta
  const [type, size] = ['type', 'self_size'].map(name => fields.indexOf(name))
  let heap = 0
  for (let node = 0; node < records.length; node += fields.length) {
    if (!['code', 'object shape'].includes(types[type][records[node + type]])) heap += records[node + size]
  }
  const { metrics } = await devtools.send('Performance.getMetrics')
  return { heap, nodes: metrics.find(({ name }) => name === 'Nodes').value }
}

/** The homework of 100 groups, walked through twice. */
export async function playLongTest(browser, address) {
  const { page, devtools } = await openPhone(browser)
  await devtools.send('Performance.enable')
  await signIn(page, address)
  await findHomework(page, TITLE)
  const opening = await open(page)
  const longTasks = await watchLongTasks(page)

  const groups = await page.locator(`${PAGES} > *`).count()
  const changes = []
  const memories = []
  for (let round = 0; round < 2; round++) {
    for (let group = 1; group < groups; group++) changes.push(await change(page, devtools))
    await page.locator(`${PLAYER} .player-sheet`).tap()
    await page.getByRole('button', { name: '第1题 ' }).tap()
    await page.locator(`${PAGES} > :first-child:not([inert])`).waitFor()
    await page.waitForTimeout(1000)
    memories.push(await memory(devtools))
  }
  const tasks = await longTasks()
  await page.context().close()
  return { opening, changes, longTasks: tasks, memories }
}

/** The same swipes through as many slides with nothing in them: what this machine needs for the carousel alone. */
export async function playBareCarousel(browser, changes) {
  const { page, devtools } = await openPhone(browser)
  await page.setContent(`
    <b>1</b>
    <div class="swiper" style="height: 80vh">
      <div class="swiper-wrapper">${'<div class="swiper-slide"></div>'.repeat(changes + 1)}</div>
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
  const times = []
  while (times.length < changes) times.push(await swipeOn(page, devtools, 400, 'b'))
  await page.context().close()
  return times
}
