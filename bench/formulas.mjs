/*
 * Measures what formulas cost on a slowed phone: the bytes of their files, the time until the
 * keyboard opens and the time of each key. `typeFormulas` waits until the network is quiet and
 * then takes the times inside the page, so that messages between script and browser do not count.
 */
import { findHomework } from '../flows/findHomework.mjs'
import { openPhone, signIn } from './phone.mjs'

const TITLE = '公式键盘练习'
const KEYS = ['分数', '1', '→', '2', '→', '+', '根号', '3', '→', '-', '4', '5', '6', '7', '8']

/** What the first formulas load, and how fast their keyboard comes and types. */
export async function typeFormulas(browser, address) {
  const { page } = await openPhone(browser)
  const files = []
  // Listening starts before the sign-in, so that files loaded ahead of the exercise count too.
  page.on('response', answer => {
    if (/katex|formula/i.test(answer.url())) files.push(answer)
  })
  await signIn(page, address)
  await (await findHomework(page, TITLE)).tap()
  await page.locator('.formula').first().waitFor()
  await page.waitForLoadState('networkidle')

  const times = await page.evaluate(async keys => {
    /** Milliseconds until the screen shows the result. */
    async function until(act, isDone) {
      const start = performance.now()
      act()
      // Looks only after a frame has begun, never at once. For a key, whose `isDone` is always
      // true, this gives the time to the next frame.
      do await new Promise(requestAnimationFrame)
      while (!isDone())
      return performance.now() - start
    }
    const blank = document.querySelector('.formula')
    const opening = await until(
      () => blank.click(),
      () => document.querySelector('.keyboard .mq-cursor'),
    )
    const typing = []
    for (const name of keys) {
      // `CSS.escape` is needed for names such as `+`; a digit is escaped too, and reads as itself
      // again within the quotes.
      const key = document.querySelector(`.keyboard [aria-label="${CSS.escape(name)}"]`)
      const touch = new PointerEvent('pointerdown', { bubbles: true, cancelable: true })
      typing.push(
        await until(
          () => key.dispatchEvent(touch),
          () => true,
        ),
      )
    }
    return { opening, typing }
  }, KEYS)
  // These are the sizes as sent over the network, asked for while the context is still open.
  const sizes = await Promise.all(
    files.map(async answer => (await answer.request().sizes()).responseBodySize),
  )
  await page.context().close()
  return { ...times, size: sizes.reduce((sum, size) => sum + size, 0) }
}
