import { expect, test } from 'vitest'
import { answerDialog, openHome, platform, readAlert, screenOf } from './app'
import { findHomework } from './findHomework.mjs'
import { groupOf, homework, openTest, option, PLAYER, PRACTISED, REPORT, submit } from './player'

const CORRECTION = 'pages/templates/errorCorrection/errorCorrectionReport'

test('a report celebrates, leads to each question, and the list learns the score', async () => {
  const page = await openTest('Unit 6 多项选择')
  await submit(page)
  const report = screenOf(page, REPORT)
  for (const text of ['成绩报告', '答对 0/2', 'Tolvane币+0', '总分: 100分'])
    await report.getByText(text).waitFor()
  await report.getByRole('button', { name: '第2题 错误' }).tap()
  await screenOf(page, PLAYER).getByText('2/2').waitFor()
  await page.goBack()

  // Lessons on what went wrong; the player for them is still to come.
  const lesson = report.getByRole('article').first()
  await lesson.getByRole('button', { name: /^收藏/ }).tap()
  expect(await readAlert(page)).toBe('取消收藏成功')
  await lesson.getByRole('button').first().tap()
  await page.getByText('这些可能对你有帮助').waitFor()
  await page.goBack()
  await page.goBack()
  await homework(page, 'Unit 6 多项选择').getByText('作业报告').waitFor()
})

test('a correction, from the reminder to full marks', async () => {
  const TITLE = 'Unit 5 选择题订正'
  const page = await openHome({ storage: PRACTISED })
  await (await findHomework(page, TITLE)).getByText('去订正').tap()
  await page.getByText('仅订正原题').waitFor()
  await page.locator(`[data-page="${REPORT}"]`).waitFor({ state: 'attached' })
  await page.goBack()
  const report = screenOf(page, REPORT)
  await report.getByText('答对 4/6').waitFor()
  await page.goBack()
  await page.getByRole('alertdialog').getByText('完成订正作业才算全部完成哦').waitFor()

  await platform.fail('/sec/homework/type', 500)
  await answerDialog(page, '订正')
  expect(await readAlert(page)).toBe('订正没有打开，请再试一次')
  await report.getByRole('button', { name: '订正', exact: true }).tap()
  await page.getByRole('button', { name: '立即订正' }).tap()
  await screenOf(page, PLAYER).getByText('1/2').waitFor()
  await option(groupOf(page), 'B').tap()
  await submit(page)
  const correction = screenOf(page, CORRECTION)
  for (const text of ['原题订正（2道）', '答对 0/2']) await correction.getByText(text).waitFor()

  await correction.getByRole('button', { name: '继续订正' }).tap()
  await screenOf(page, PLAYER).getByText('1/2').waitFor()
  await option(groupOf(page), 'A').tap()
  await screenOf(page, PLAYER).getByText('2/2').waitFor()
  await option(groupOf(page), 'B').tap()
  await submit(page)
  for (const text of ['答对 2/2', '订正：2次', '很棒哦，老师会收到你的原题订正成绩是100%哦']) {
    await correction.getByText(text).waitFor()
  }
  await page.goBack()
  await report.getByText('作业已经订正哦~点击查看订正报告！').waitFor()
})
