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
async function reach(page: Page, name: string | RegExp, role: 'button' | 'tab' = 'button') {
  const wanted = page.getByRole(role, { name }).and(page.locator(':focus'))
  for (let step = 0; step < 60 && !(await wanted.count()); step++) await page.keyboard.press('Tab')
  await wanted.waitFor()
}

async function press(page: Page, name: string | RegExp) {
  await reach(page, name)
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

test('Escape closes a dialog and nothing below it; the arrows lead from tab to tab', async () => {
  const page = await openHome({ storage: PRACTISED })
  await press(page, '作业中心')
  await press(page, '筛选')
  const drawer = page.getByRole('dialog', { name: '筛选' })
  await drawer.waitFor()
  await page.keyboard.press('Escape')
  await drawer.waitFor({ state: 'detached' })
  await reach(page, '最新作业', 'tab')
  await page.keyboard.press('ArrowRight')
  await page.getByRole('tab', { name: '历史作业', selected: true }).and(page.locator(':focus')).waitFor()
  await page.goBack()

  await reach(page, '首页', 'tab')
  await page.keyboard.press('ArrowRight')
  await page.keyboard.press('ArrowRight')
  await page.getByRole('region', { name: '我的' }).waitFor()
  await press(page, '设置')
  await arriveAt(page, '设置')
})
