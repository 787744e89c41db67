import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { Save } from '../server/templates/sittings'
import { openHome } from './app'
import { PRACTISED, saves } from './player'

const TITLE = 'Unit 6 课后作业'

/** A new page takes the focus, and screen readers say its name. */
const arriveAt = (page: Page, name: string) =>
  page.getByRole('region', { name, exact: true }).and(page.locator(':focus')).waitFor()

/** Goes on from where the focus is, by the Tab key alone. */
async function press(page: Page, name: string | RegExp) {
  const wanted = page.getByRole('button', { name }).and(page.locator(':focus'))
  for (let step = 0; step < 60 && !(await wanted.count()); step++) await page.keyboard.press('Tab')
  await wanted.waitFor()
  await page.keyboard.press('Enter')
}

test('a homework is found, done and handed in with the keyboard alone', async () => {
  const page = await openHome({ size: { width: 1180, height: 820 }, storage: PRACTISED })
  await press(page, '作业中心')
  await arriveAt(page, '作业中心')
  await press(page, TITLE)
  await arriveAt(page, TITLE)
  for (const [index, letter] of [...'ABCDAB'].entries()) {
    await page.getByText(`[ ${index + 1}/6 ]`).waitFor()
    await press(page, new RegExp(`^${letter}\\b`))
  }
  await press(page, '答题卡')
  await arriveAt(page, '答题卡')
  await press(page, '全部提交')
  await page.getByRole('alertdialog', { name: '温馨提示' }).waitFor()
  await press(page, '确定')
  await arriveAt(page, '成绩报告')
  const { payload } = (await saves()).at(-1) as Save
  const groups = payload.QuestionCategorys.flatMap(category => category.QuestionGroups)
  const chosen = groups.flatMap(group => group.Questions.map(({ UserResponse }) => UserResponse[0]))
  expect([payload.IsAssessmentCompleted, chosen]).toEqual([true, [1, 2, 3, 4, 1, 2]])
  await press(page, '返回')
  await page.getByRole('button', { name: TITLE }).and(page.locator(':focus')).waitFor()
})
