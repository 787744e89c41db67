const CENTRE = '[data-page="pages/homeWork/app/task"]:not([inert])'
const HOME = '[data-page="pages/home"]:not([inert])'

/** Opens the homework centre from the home page, and scrolls its list until this homework is there. */
export async function findHomework(page, title) {
  const centre = page.locator(CENTRE)
  // A test may still be closing.
  await page.locator(`${CENTRE}, ${HOME}`).waitFor()
  if (!(await centre.count())) await page.getByRole('button', { name: '作业中心' }).tap()
  const card = centre.getByRole('button', { name: title })
  const cards = centre.getByRole('button', { name: /截止/ })
  await cards.first().waitFor()
  while (!(await card.count())) {
    await cards.last().scrollIntoViewIfNeeded()
    await page.waitForTimeout(50)
  }
  return card
}
