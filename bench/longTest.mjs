import { SEEN_GUIDES } from '../flows/seenGuides.mjs'
import { openPhone } from './phone.mjs'

const TITLE = '期中综合复习'
const PLAYER = '[data-page="pages/templates/templateEnglish"]'
const PAGES = `${PLAYER} .player-pages > .swiper-wrapper`
const GROUP = `${PAGES} > :not([inert])`
const NUMBERS = `${PLAYER} .player-numbers`

async function signIn(page, address) {
  await page.addInitScript(values => Object.assign(localStorage, values), {
    isAgreeUserInstructionStudent: 'true',
    ...SEEN_GUIDES,
  })
  await page.goto(address)
  await page.getByPlaceholder('账号/已绑定手机号').fill('nibbo2027')
  await page.getByPlaceholder('输入密码').fill('Nibbo2027')
  await page.getByRole('button', { name: '登录', exact: true }).tap()
  await page.getByRole('button', { name: TITLE }).waitFor()
}

/** From the tap on the homework until its first question can be read and answered. */
const open = page =>
  page.getByRole('button', { name: TITLE }).evaluate(async (card, group) => {
    const start = performance.now()
    card.click()
    while (!document.querySelector(`${group} .question`) || document.querySelector('.overlay'))
      await new Promise(requestAnimationFrame)
    return performance.now() - start
  }, PAGES)

/** Swipes to the next group; from the moment the finger leaves the screen until the group stands still. */
async function change(page, devtools) {
  const y = await page.evaluate(group => {
    const place = document.querySelector(`${group} :is(.single, .split-article, .media-audio)`)
    const { top, bottom } = place.getBoundingClientRect()
    return (top + bottom) / 2
  }, GROUP)
  const touch = (type, x) =>
    devtools.send('Input.dispatchTouchEvent', { type, touchPoints: x ? [{ x, y }] : [] })
  const took = page.evaluate(
    numbers =>
      new Promise(done => {
        const head = document.querySelector(numbers)
        let lifted = 0
        addEventListener('touchend', ({ timeStamp }) => (lifted = timeStamp), { capture: true, once: true })
        const changed = new MutationObserver(() => {
          changed.disconnect()
          requestAnimationFrame(() => done(performance.now() - lifted))
        })
        changed.observe(head, { characterData: true, childList: true, subtree: true })
      }),
    NUMBERS,
  )
  await touch('touchStart', 330)
  for (const x of [300, 250, 190, 120, 60]) await touch('touchMove', x)
  await touch('touchEnd')
  return took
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
  const opening = await open(page)
  await page.evaluate(() => {
    window.longTasks = []
    new PerformanceObserver(list => {
      for (const { duration } of list.getEntries()) window.longTasks.push(duration)
    }).observe({ type: 'longtask' })
  })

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
  const longTasks = await page.evaluate(() => window.longTasks)
  await page.context().close()
  return { opening, changes, longTasks, memories }
}
