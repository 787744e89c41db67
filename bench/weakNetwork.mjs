import { createServer } from 'node:http'
import { findHomework } from '../flows/findHomework.mjs'
import { languageNews, pageNews, unlearn } from '../scripts/browserNews.mjs'
import { openPhone, PRACTISED } from './phone.mjs'

/** A phone at the edge of its network: 1.6 Mbit/s, and 150 ms to the server. */
const WEAK = { offline: false, latency: 150, downloadThroughput: 200_000, uploadThroughput: 94_000 }
const TITLE = 'Unit 6 单项选择'
const HOMEWORK = '.homework-card'
const BARE_BYTES = 100_000

async function openWeakPhone(browser) {
  const { page, devtools } = await openPhone(browser)
  await devtools.send('Network.enable')
  await devtools.send('Network.emulateNetworkConditions', WEAK)
  await page.addInitScript(values => Object.assign(localStorage, values), PRACTISED)
  return page
}

/** Milliseconds until this can be seen: from a tap on `button`, else from the address. */
const wait = (page, selector, button) =>
  page.evaluate(
    async ([wanted, tapped, text]) => {
      const start = tapped ? performance.now() : 0
      const isMeant = element => element.textContent.includes(text)
      if (tapped) [...document.querySelectorAll(tapped)].find(isMeant).click()
      while (!document.querySelector(wanted)) await new Promise(requestAnimationFrame)
      return performance.now() - start
    },
    [selector, ...(button ?? [])],
  )

/** The ways that every pupil takes: to the login, to home, to the first question. Each has its time and its bytes. */
export async function walkIn(browser, address, isOld = false) {
  const page = await openWeakPhone(browser)
  if (isOld) await page.addInitScript(unlearn, [...languageNews(), ...pageNews()])
  let bytes = 0
  page.on('requestfinished', async request => {
    if (!/\.(js|css)$/.test(request.url())) return
    const sizes = await request.sizes().catch(() => null)
    bytes += sizes?.responseBodySize ?? 0
  })
  const ways = {}
  /** Bytes that are prefetched before a step count for that step. */
  async function measure(name, act) {
    const time = await act()
    ways[name] = { time, bytes }
    bytes = 0
  }

  await measure('login', async () => {
    await page.goto(address, { waitUntil: 'commit' })
    return wait(page, '#loginBtn:enabled')
  })
  await page.getByPlaceholder('账号/已绑定手机号').fill('nibbo2027')
  await page.getByPlaceholder('输入密码').fill('Nibbo2027')
  await page.waitForTimeout(2000)
  await measure('home', () => wait(page, HOMEWORK, ['#loginBtn', '']))
  await findHomework(page, TITLE)
  await page.waitForTimeout(2000)
  await measure('question', () => wait(page, '.player-pages .question', [HOMEWORK, TITLE]))
  await page.context().close()
  return ways
}

/** The same phone opens a page with nothing but one script: what this machine and such a network need by themselves. */
export async function openBarePage(browser) {
  const script = `/*${Buffer.from(crypto.getRandomValues(new Uint8Array(BARE_BYTES / 2))).toString('hex')}*/`
  const server = createServer(({ url }, answer) => {
    answer.setHeader('Content-Type', url === '/' ? 'text/html' : 'text/javascript')
    answer.end(url === '/' ? '<!doctype html><script src="all.js"></script><p>' : script)
  })
  await new Promise(listens => server.listen(0, listens))
  const page = await openWeakPhone(browser)
  await page.goto(`http://localhost:${server.address().port}/`, { waitUntil: 'commit' })
  const time = await wait(page, 'p')
  await page.context().close()
  server.close()
  return time
}
