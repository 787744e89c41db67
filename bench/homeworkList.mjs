import { openPhone, signIn, watchLongTasks } from './phone.mjs'

const CENTRE = '[data-page="pages/homeWork/app/task"]'
const REPORT = '[data-page="pages/templates/taskReport"]'

/** From the tap on a finished homework until its report can be read. */
const openReport = card =>
  card.evaluate(async (element, report) => {
    const start = performance.now()
    element.click()
    while (!document.querySelector(`${report} .card`)) await new Promise(requestAnimationFrame)
    return performance.now() - start
  }, REPORT)

/** A term of past homework, scrolled with the thumb to its end. */
export async function scrollHomework(browser, address) {
  const { page, devtools } = await openPhone(browser)
  await signIn(page, address)
  await page.getByRole('button', { name: '作业中心' }).tap()
  const centre = page.locator(CENTRE)
  await centre.getByRole('tab', { name: '历史作业' }).tap()
  const cards = centre.getByRole('button', { name: '作业报告' })
  await cards.first().waitFor()
  await page.waitForTimeout(1000)

  const longTasks = await watchLongTasks(page)
  // By a CSS selector: a search by text would take the phone longer than the list itself.
  while (!(await page.$(`${CENTRE} .van-list__finished-text`))) {
    await devtools.send('Input.synthesizeScrollGesture', { x: 195, y: 600, yDistance: -1200, speed: 2400 })
  }
  const tasks = await longTasks()
  const count = await cards.count()
  const opening = await openReport(cards.last())
  await page.context().close()
  return { count, longTasks: tasks, opening }
}
