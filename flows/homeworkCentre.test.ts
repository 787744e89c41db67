import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { answerDialog, openHome, platform, readAlert, screenOf, seeGuides } from './app'
import { findHomework } from './findHomework.mjs'
import { CENTRE, groupOf, homework, option, PLAYER, PRACTISED, REPORT, submit, swipe } from './player'

const INTRODUCTION = 'pages/templates/errorCorrection/errorCorrectionIntroduce'

async function openCentre(storage: Record<string, string> = PRACTISED) {
  const page = await openHome({ storage })
  await screenOf(page, 'pages/home').getByRole('button', { name: '作业中心' }).tap()
  const centre = screenOf(page, CENTRE)
  await centre.getByText('今天截止').waitFor()
  return { page, centre }
}

const press = (page: Page, path: string, name: string) =>
  screenOf(page, path).getByRole('button', { name, exact: true }).tap()

test('a homework from the list to its report, and what the list says afterwards', async () => {
  const { page, centre } = await openCentre()
  for (const text of ['作业中心', '历史作业', '分数 / 班平均分', '明天截止']) {
    await centre.getByText(text, { exact: true }).first().waitFor()
  }
  const card = homework(page, 'Unit 6 课后作业')
  for (const text of ['6题', '英语', '去做题']) await card.getByText(text, { exact: true }).waitFor()
  // The home page below asks for its own two.
  const loads = async () =>
    (await platform.received('/currentAssessments')).filter(({ query }) => !query.mostLastFlag).length
  const before = await loads()

  await card.tap()
  await option(groupOf(page), 'A').tap()
  await submit(page)
  await screenOf(page, REPORT).getByText('答对 1/6').waitFor()
  await page.goBack()
  await card.getByText('作业报告').waitFor()
  await card.getByText('16.7').waitFor()
  expect(await loads()).toBe(before)
})

test('a term of homework can be scrolled through, also over a bad connection', async () => {
  const { page, centre } = await openCentre()
  await centre.getByRole('tab', { name: '历史作业' }).tap()
  await centre.getByText('Unit 4 单元订正').waitFor()
  await platform.fail('/historyAssessments', 0)
  const cards = centre.getByRole('button', { name: /截止/ })
  // The rows come a few at a time.
  while (!(await page.getByRole('alertdialog').count())) await cards.last().scrollIntoViewIfNeeded()
  expect(await readAlert(page)).toBe('网络异常~,操作失败')
  await centre.getByText('没有加载出来，点这里重试').tap()
  await findHomework(page, 'Unit 1 补全短文')
  await centre.getByText('数据加载完毕').waitFor()
})

test('a guide leads to the drawer, which filters both lists; a pull renews them', async () => {
  const { page, centre } = await openCentre({})
  await seeGuides(page, '点这里，换班级和学科')
  const queries = async () => (await platform.received('Assessments')).map(({ query }) => query)
  await press(page, CENTRE, '筛选')
  await press(page, CENTRE, '已完成')
  await press(page, CENTRE, '英语')
  await press(page, CENTRE, '确定')
  await homework(page, 'Unit 6 课后作业').waitFor({ state: 'hidden' })
  await homework(page, 'Unit 5 错题回顾').waitFor()

  // For a moment after the drawer has closed, the page ignores touches.
  await page.locator('.still').waitFor({ state: 'detached' })
  await swipe(page, { y: 400 }, centre.locator('.page-body').first())
  const filter = { page: '1', statusIds: '3', sessionIds: '860142', subjectIds: '1' }
  await expect.poll(async () => (await queries()).slice(-3)).toMatchObject([filter, filter, filter])
})

test('a correction begins with what it asks for, until the pupil has read enough of it', async () => {
  const { page } = await openCentre()
  const card = homework(page, 'Unit 5 错题回顾')
  await card.getByText('去订正').tap()
  const introduction = screenOf(page, INTRODUCTION)
  for (const text of ['订正要求', '仅订正原题']) await introduction.getByText(text).waitFor()
  await introduction.getByText('下次不再提醒').tap()
  await page.getByRole('alertdialog').getByRole('button', { name: '确定' }).tap()
  await press(page, INTRODUCTION, '立即订正')
  await screenOf(page, PLAYER).getByText('1/2').waitFor()

  // The way back leads over the report of the homework.
  await page.goBack()
  await page.getByRole('alertdialog').getByRole('button', { name: '确定' }).tap()
  await screenOf(page, REPORT).getByText('答对 5/7').waitFor()
  await page.goBack()
  await answerDialog(page, '退出')
  await card.getByText('去订正').tap()
  await screenOf(page, PLAYER).getByText('1/2').waitFor()
})
