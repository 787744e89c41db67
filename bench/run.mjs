import { gzipSync } from 'node:zlib'
import { chromium } from 'playwright-core'
import { build, preview } from 'vite'
import { QUIET_HOME } from '../flows/seenGuides.mjs'
import { findBrowser, installBrowser } from '../scripts/browser.mjs'
import { root } from '../scripts/packages.mjs'
import { scrollErrorBook } from './errorBook.mjs'
import { typeFormulas } from './formulas.mjs'
import { scrollHomework } from './homeworkList.mjs'
import { playBareCarousel, playLongTest } from './longTest.mjs'
import { openPhone, signIn } from './phone.mjs'
import { clearBoards } from './wordGame.mjs'

const VISITS = 7
const LOGIN = '[data-page="pages/login"]'
const AGREEMENT = '[data-page="pages/userProtocol"]'

if (!installBrowser()) process.exit(1)
await build({ root, logLevel: 'warn' })
const server = await preview({ root, logLevel: 'warn', preview: { port: 0 } })
const [address] = server.resolvedUrls.local
await fetch(`${address}stand-in/set`, { method: 'POST', body: JSON.stringify(QUIET_HOME) })
const browser = await chromium.launch({ executablePath: findBrowser() })

/** The scripts and styles among these answers, gzipped. */
const sizesOf = answers =>
  Promise.all(
    answers
      .filter(answer => /\.(js|css)$/.test(answer.url()))
      .map(async answer => [new URL(answer.url()).pathname, gzipSync(await answer.body()).length]),
  )
const totalOf = sizes => sizes.reduce((sum, [, size]) => sum + size, 0)

/** A first visit: what it fetched, and how long the pupil waited. */
async function visit() {
  const { page } = await openPhone(browser)
  const answers = []
  page.on('response', answer => answers.push(answer))

  await page.goto(address, { waitUntil: 'commit' })
  const login = await page.evaluate(async button => {
    while (!document.querySelector(button)) await new Promise(requestAnimationFrame)
    return performance.now()
  }, `${LOGIN} #loginBtn:enabled`)
  const sizes = await sizesOf(answers)

  const link = page.getByRole('button', { name: '《Tolvane网服务协议》' }).first()
  await link.waitFor()
  const push = await link.evaluate(
    async (element, [below, above]) => {
      const start = performance.now()
      element.click()
      while (!document.querySelector(`${below}.page-hidden + ${above}`))
        await new Promise(requestAnimationFrame)
      return performance.now() - start
    },
    [LOGIN, AGREEMENT],
  )
  await page.context().close()
  return { sizes, login, push }
}

/** A visit of a pupil who is still signed in: how long until a homework on the home page can be tapped. */
async function returnVisit(page, devtools) {
  await devtools.send('Network.clearBrowserCache')
  const answers = []
  const note = answer => answers.push(answer)
  page.on('response', note)
  await page.reload({ waitUntil: 'commit' })
  const home = await page.evaluate(async () => {
    while (!document.querySelector('[data-page="pages/home"]:not([inert]) .homework-card'))
      await new Promise(requestAnimationFrame)
    return performance.now()
  })
  page.off('response', note)
  return { home, sizes: await sizesOf(answers) }
}

async function returnVisits() {
  const { page, devtools } = await openPhone(browser)
  await signIn(page, address)
  await devtools.send('Network.enable')
  const visits = []
  for (let count = 0; count < VISITS; count++) visits.push(await returnVisit(page, devtools))
  await page.context().close()
  return visits
}

const middle = numbers => Math.round(numbers.sort((a, b) => a - b)[Math.floor(numbers.length / 2)])
const kilobytes = bytes => `${(bytes / 1000).toFixed(1)} kB`

const visits = []
for (let count = 0; count < VISITS; count++) visits.push(await visit())
const returns = await returnVisits()
const list = await scrollHomework(browser, address)
const wrong = await scrollErrorBook(browser, address)
const { opening, changes, longTasks, memories } = await playLongTest(browser, address)
const bareChanges = await playBareCarousel(browser, changes.length / 2)
const formulas = await typeFormulas(browser, address)
const frames = await clearBoards(browser, address)
await browser.close()
await server.close()

/** Those that should have come between the ones that did, at 60 a second. */
const dropped = frames.reduce((sum, time) => sum + Math.max(0, Math.round((time * 60) / 1000) - 1), 0)
const tasksOver = tasks => (tasks.length ? `${tasks.length}, the longest ${Math.max(...tasks)} ms` : 'none')
const { sizes } = visits[0]
console.log(`
Scripts and styles before the login page, gzipped: ${kilobytes(totalOf(sizes))} (aim: 100 kB)
${sizes
  .sort(([, a], [, b]) => b - a)
  .map(([name, size]) => `  ${kilobytes(size).padStart(9)}  ${name}`)
  .join('\n')}
On a phone-sized screen with the processor slowed four times, the middle of ${VISITS} visits:
  from the address to a login page that can be used: ${middle(visits.map(({ login }) => login))} ms
  opening a page, its slide of 260 ms included:      ${middle(visits.map(({ push }) => push))} ms
  still signed in, from the address to the homework on the home page: ${middle(returns.map(({ home }) => home))} ms (aim: 1000 ms)
  scripts and styles of such a start, gzipped: ${kilobytes(totalOf(returns[0].sizes))} (aim: 130 kB)
A list of ${list.count} finished homeworks on the same phone, scrolled to its end:
  tasks over 50 ms: ${tasksOver(list.longTasks)} (aim: none)
  from the tap on one to its report: ${Math.round(list.opening)} ms (aim: 500 ms)
A list of ${wrong.count} wrong questions with formulas and videos on the same phone, scrolled to its end:
  tasks over 50 ms: ${tasksOver(wrong.longTasks)} (aim: none)
A homework of 100 groups on the same phone, walked through twice:
  from the tap on it to its first question: ${Math.round(opening)} ms
  a group change, its slide of 260 ms included: ${middle(changes)} ms, the worst ${Math.round(Math.max(...changes))} ms
  that is ${(middle(changes) / middle(bareChanges)).toFixed(2)} times the ${middle(bareChanges)} ms of a carousel with empty slides
  tasks over 50 ms during ${changes.length} changes: ${tasksOver(longTasks)} (aim: none)
  memory after each round: ${memories.map(({ heap, nodes }) => `${kilobytes(heap)} in ${nodes} nodes`).join(', ')} (aim: no growth)
Formulas on the same phone:
  the first ones load ${kilobytes(formulas.size)}, with their fonts and their keyboard
  from the tap on a blank to a keyboard that takes keys: ${Math.round(formulas.opening)} ms (aim: below 300 ms)
  a key: ${middle(formulas.typing)} ms, the slowest ${Math.round(Math.max(...formulas.typing))} ms (aim: below 50 ms)
A word game of 12 pairs on the same phone:
  dropped frames: ${dropped} of ${frames.length + dropped}, the longest one stood for ${Math.round(Math.max(...frames))} ms
`)
