import { SEEN_GUIDES } from '../flows/seenGuides.mjs'

/** The local storage of a pupil who has seen all guides. */
export const PRACTISED = { isAgreeUserInstructionStudent: 'true', ...SEEN_GUIDES }

/** A browser on a phone-sized screen, with the processor slowed four times. */
export async function openPhone(browser) {
  const context = await browser.newContext({
    viewport: { width: 390, height: 844 },
    isMobile: true,
    hasTouch: true,
  })
  const page = await context.newPage()
  const devtools = await context.newCDPSession(page)
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  return { page, devtools }
}

/** Swipes to the next group. Returns the time from lifting the finger until the new number can be read. */
export async function swipeOn(page, devtools, y, numbers) {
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
    numbers,
  )
  await touch('touchStart', 330)
  for (const x of [300, 250, 190, 120, 60]) await touch('touchMove', x)
  await touch('touchEnd')
  return took
}

/** Signs in, and waits for the home page. */
export async function signIn(page, address) {
  await page.addInitScript(values => Object.assign(localStorage, values), PRACTISED)
  await page.goto(address)
  await page.getByPlaceholder('账号/已绑定手机号').fill('nibbo2027')
  await page.getByPlaceholder('输入密码').fill('Nibbo2027')
  await page.getByRole('button', { name: '登录', exact: true }).tap()
  await page.locator('[data-page="pages/home"]').waitFor()
}

/** Records long tasks from now on. The function that it returns gives the time of each one over 50 ms. */
export async function watchLongTasks(page) {
  await page.evaluate(() => {
    window.longTasks = []
    new PerformanceObserver(list => {
      for (const { duration } of list.getEntries()) window.longTasks.push(duration)
    }).observe({ type: 'longtask' })
  })
  return () => page.evaluate(() => window.longTasks)
}
