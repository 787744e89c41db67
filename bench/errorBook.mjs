/*
 * Measures how smoothly a slowed phone scrolls a long list of wrong questions. `scrollErrorBook`
 * puts `givePage` between the app and the server before it signs in, opens the list, and swipes
 * until the end text shows while long tasks are recorded. It returns the number of cards and the
 * durations of those tasks.
 */
import { openPhone, signIn, watchLongTasks } from './phone.mjs'

const HOME = '[data-page="pages/errorBook/app/errorBookNavigation"]'
const LIST = '[data-page="pages/errorBook/app/mainErrorBook"]'
const PAGES = 10

/** A long list with articles, videos and formulas: English and mathematics alternate. */
async function givePage(route) {
  const url = new URL(route.request().url())
  const page = Number(url.searchParams.get('page'))
  // The pages repeat in fours: 1, 2, 3 and 4 become page 1 of subject 1, page 1 of subject 2, page
  // 2 of subject 1 and page 1 of subject 2.
  url.searchParams.set('subjectId', page % 2 ? 1 : 2)
  url.searchParams.set('page', page % 4 === 3 ? 2 : 1)
  const answer = await route.fetch({ url: url.href })
  const { rows } = await answer.json()
  // The same rows return on later pages, so the page goes into the id to keep them apart: row 7 is
  // `1 7` on page 1 and `5 7` on page 5.
  const json = { total: PAGES * rows.length, rows: rows.map(row => ({ ...row, id: `${page} ${row.id}` })) }
  await route.fulfill({ json })
}

/** A long list of wrong questions, scrolled with the thumb to its end. */
export async function scrollErrorBook(browser, address) {
  const { page, devtools } = await openPhone(browser)
  await page.route('**/getErrorBookList?*', givePage)
  await signIn(page, address)
  await page.getByRole('button', { name: '错题本' }).tap()
  await page.locator(HOME).getByRole('button', { name: '错题列表' }).tap()
  const cards = page.locator(`${LIST} .wrong`)
  await cards.first().waitFor()
  // Lets the work of opening the list settle, as only tasks from the scrolling should count.
  await page.waitForTimeout(1500)

  const longTasks = await watchLongTasks(page)
  // Only this text ends the loop. A gesture covers 1200 pixels at 2400 a second, about half a
  // second.
  while (!(await page.$(`${LIST} .van-list__finished-text`))) {
    await devtools.send('Input.synthesizeScrollGesture', { x: 195, y: 600, yDistance: -1200, speed: 2400 })
  }
  await page.waitForTimeout(1000)
  const tasks = await longTasks()
  const count = await cards.count()
  await page.context().close()
  return { count, longTasks: tasks }
}
