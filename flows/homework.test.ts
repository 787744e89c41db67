import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { Save } from '../server/templates/sittings'
import { answerDialog, openHome, platform, readAlert, screenOf, seeGuides } from './app'
import { findHomework } from './findHomework.mjs'
import {
  groupOf,
  homework,
  jumpTo,
  open,
  openTest,
  option,
  PLAYER,
  PRACTISED,
  REPORT,
  saves,
  submit,
  swipe,
} from './player'

const FIRST = 'Unit 6 课后作业'
const CHOICES = 'Unit 6 单项选择'

/** What the pupil is asked, line by line. */
async function readQuestion(page: Page) {
  await page.getByRole('alertdialog').waitFor()
  const lines = await page.getByRole('alertdialog').locator('.dialog-title, .dialog-text').allInnerTexts()
  return lines
    .flatMap(text => text.split('\n'))
    .map(line => line.trim())
    .filter(Boolean)
}

async function choose(page: Page, numbers: string, letter: string) {
  await screenOf(page, PLAYER).getByText(numbers).waitFor()
  await option(groupOf(page), letter).tap()
}

test('a first homework, from the list to the report', async () => {
  const page = await openTest(FIRST, { modelIdentity: JSON.stringify({ workCenter: true }) })
  const player = screenOf(page, PLAYER)
  await seeGuides(page, '点这里，看哪些题没做', '点这里，马上知道对不对', '左右滑一滑，换一题')
  expect(await platform.received('/updUserTrackingStatus')).toMatchObject([
    { query: { statusCode: 'IN_PROGRESS' } },
  ])
  await player.getByRole('heading', { name: FIRST }).waitFor()
  await player.getByText('1/6').waitFor()
  const clock = player.getByRole('timer')
  const time = await clock.innerText()
  expect(time).toMatch(/^00:(10:00|09:5\d)$/)
  await expect.poll(() => clock.innerText()).not.toBe(time)

  await option(groupOf(page), 'A').tap()
  await player.getByText('2-6/6').waitFor()
  await expect.poll(() => saves()).toHaveLength(1)
  await seeGuides(page, '看看你做到第几题啦', '在文章上左右滑，换一篇', '点这里，打开题目')

  await player.getByRole('button', { name: '答题卡' }).tap()
  await seeGuides(page, '全做完了，点这里交作业')
  for (const text of ['答题卡', '当前题', '未答', '已答'])
    await player.getByText(text, { exact: true }).first().waitFor()
  await player.getByRole('button', { name: '全部提交' }).tap()
  expect(await readQuestion(page)).toEqual([
    '温馨提示',
    '你还有5道题没有做完',
    '提交后就无法修改作答',
    '确定要提交吗？',
  ])
  await answerDialog(page, '确定')
  const report = screenOf(page, REPORT)
  await report.getByText('答对 1/6').waitFor()
  await seeGuides(page, '点一个题号，看看这道题')
  expect((await saves()).at(-1)).toMatchObject({ status: 200, payload: { IsAssessmentCompleted: true } })

  // The report leads to each question as it was handed in.
  await report.getByRole('button', { name: '第1题' }).tap()
  await player.getByText('1/6').waitFor()
  await option(groupOf(page), 'B').tap({ force: true })
  expect(await option(groupOf(page), 'A').getAttribute('aria-pressed')).toBe('true')
  expect(await option(groupOf(page), 'B').getAttribute('aria-pressed')).toBe('false')
  await page.goBack()
  await report.getByRole('button', { name: '第4题' }).tap()
  await player.getByText('2-6/6').waitFor()
  await groupOf(page).getByText('What does Mr. Wu mean').waitFor()
  await groupOf(page).getByRole('button', { name: '收起题目' }).tap()
  await groupOf(page).getByRole('button', { name: '展开题目' }).tap()
  await page.getByRole('dialog', { name: '在这里左右滑，换一题' }).waitFor()
  await page.goBack()
  await groupOf(page).getByText('What does Mr. Wu mean').waitFor()
  await page.goBack()
  await page.goBack()
  await homework(page, FIRST).getByText('作业报告').waitFor()
  expect(await saves()).toHaveLength(2)
})

test('leaving keeps the answers, and the test opens again where it was left', async () => {
  const page = await openTest(CHOICES)
  await choose(page, '1/6', 'B')
  await choose(page, '2/6', 'C')
  await screenOf(page, PLAYER).getByText('3/6').waitFor()
  await page.goBack()
  expect(await readQuestion(page)).toEqual(['确认退出当前测试吗？', '退出不会影响作答过的题目'])
  await answerDialog(page, '取消')
  await choose(page, '3/6', 'D')
  await screenOf(page, PLAYER).getByText('4/6').waitFor()
  await page.goBack()
  await answerDialog(page, '确定')
  await homework(page, CHOICES).waitFor()

  await open(page, CHOICES)
  await screenOf(page, PLAYER).getByText('4/6').waitFor()
  await swipe(page, { x: 250 })
  await screenOf(page, PLAYER).getByText('3/6').waitFor()
  expect(await option(groupOf(page), 'D').getAttribute('aria-pressed')).toBe('true')
  await swipe(page, { x: 250 })
  await screenOf(page, PLAYER).getByText('2/6').waitFor()
  expect(await option(groupOf(page), 'C').getAttribute('aria-pressed')).toBe('true')
})

test('a double tap on a button of a question presses nothing below it', async () => {
  const page = await openTest(CHOICES)
  const player = screenOf(page, PLAYER)
  await player.evaluate(screen => screen.addEventListener('click', () => screen.setAttribute('data-hit', '')))
  await page.goBack()
  const cancel = page.getByRole('alertdialog').getByRole('button', { name: '取消' })
  const box = await cancel.boundingBox()
  await page.locator('.still').waitFor({ state: 'detached' })
  for (let tap = 0; tap < 2; tap++) await page.touchscreen.tap((box?.x ?? 0) + 20, (box?.y ?? 0) + 20)
  await cancel.waitFor({ state: 'hidden' })
  await page.waitForTimeout(100)
  expect(await player.getAttribute('data-hit')).toBeNull()
})

test('nobody loses answers to a bad connection on the way out', async () => {
  const page = await openTest(CHOICES)
  // No further question follows whose opening would save the last answer.
  await jumpTo(page, 6)
  await choose(page, '6/6', 'C')
  await platform.fail('/saveTheAssessmentHomework', 500)
  await page.goBack()
  await answerDialog(page, '确定')
  await homework(page, CHOICES).waitFor()
  await page.evaluate(() => void dispatchEvent(new Event('online')))
  const last = async () =>
    (await saves()).at(-1)?.payload.QuestionCategorys[0].QuestionGroups[5].Questions[0].UserResponse
  await expect.poll(last).toEqual([3])
})

test('a closed tab takes no answer along, though a save hangs', async () => {
  const page = await openTest(CHOICES)
  await platform.fail('/saveTheAssessmentHomework', 200, { delay: 60_000 })
  await choose(page, '1/6', 'B')
  await expect.poll(() => platform.received('/saveTheAssessmentHomework')).toHaveLength(1)
  await choose(page, '2/6', 'C')
  await page.reload()
  await open(page, CHOICES)
  for (const [question, letter] of [[1, 'B'] as const, [2, 'C'] as const]) {
    await jumpTo(page, question)
    await screenOf(page, PLAYER).getByText(`${question}/6`).waitFor()
    expect(await option(groupOf(page), letter).getAttribute('aria-pressed')).toBe('true')
  }
})

test('nobody has to wait for a test that does not come', async () => {
  const page = await openHome({ storage: PRACTISED })
  await platform.fail('/launchTheAssessmentHomework', 200, { delay: 60_000 })
  await (await findHomework(page, CHOICES)).tap()
  await screenOf(page, PLAYER).getByRole('button', { name: '返回' }).tap()
  await open(page, CHOICES)
})

test('a test needs nothing more from the server in order to be left or handed in', async () => {
  const page = await openTest(CHOICES)
  await page.route('**/assets/**', route => route.abort())
  await page.goBack()
  await answerDialog(page, '取消')
  await submit(page)
  await screenOf(page, REPORT).getByText('答对 0/6').waitFor()
})

test('a video whose player does not come leaves the questions open, and can be asked for again', async () => {
  const page = await openHome({ storage: PRACTISED })
  await page.route('**/hosted-video/**', route => route.abort())
  await page.reload()
  await open(page, '视频听力：海上小船')
  await groupOf(page).getByText('视频没有加载出来').waitFor()
  await option(groupOf(page), 'A').first().tap()
  await page.unroute('**/hosted-video/**')
  await groupOf(page).getByRole('button', { name: '重试' }).tap()
  await groupOf(page).getByRole('button', { name: '播放视频' }).waitFor()
})

test('the end of the time hands the test in', async () => {
  const page = await openHome({ storage: PRACTISED })
  await page.clock.install()
  await open(page, '课堂限时小测')
  await option(groupOf(page), 'A').tap()
  await page.clock.runFor(20_000)
  expect(await readQuestion(page)).toEqual(['时间到了', '下次要做快一点哟！！'])
  await answerDialog(page, '看结果')
  await screenOf(page, REPORT).getByText('答对 1/3').waitFor()
  expect((await saves()).at(-1)?.payload.IsAssessmentCompleted).toBe(true)
})

test('a test that was handed in elsewhere takes no more answers and leads to its report', async () => {
  const page = await openTest(CHOICES)
  await platform.fail('/saveTheAssessmentHomework', 409, { times: 3 })
  await choose(page, '1/6', 'B')
  expect(await readAlert(page)).toBe('作业已提交')
  await page.goBack()
  await answerDialog(page, '确定')
  await open(page, CHOICES)
  await submit(page)
  await screenOf(page, REPORT).getByText('成绩报告').waitFor()
})

test('a last check without network is made up for by the submit', async () => {
  const page = await openTest('Unit 6 多项选择')
  const check = () => groupOf(page).getByRole('button', { name: '单题提交' }).tap()
  await option(groupOf(page), 'A').tap()
  await check()
  await groupOf(page).getByText('已提交').waitFor()
  await swipe(page, { x: -250 })
  await screenOf(page, PLAYER).getByText('2/2').waitFor()
  await option(groupOf(page), 'C').tap()
  await platform.fail('/saveTheAssessmentHomework', 0)
  await check()
  expect(await readAlert(page)).toBe('网络异常~,操作失败')
  await option(groupOf(page), 'A').tap()
  await submit(page)
  await screenOf(page, REPORT).getByText('答对 1/2').waitFor()
  const { payload } = (await saves()).at(-1) as Save
  expect(payload.IsAssessmentCompleted).toBe(true)
  expect(payload.QuestionCategorys[0].QuestionGroups[1].Questions[0].UserResponse).toEqual([3, 1])
})

test('wrong answers are corrected, and further practice follows', async () => {
  const page = await openHome({ storage: PRACTISED })
  await (await findHomework(page, 'Unit 5 复习与订正')).tap()
  await page.getByRole('button', { name: '立即订正' }).tap()
  const player = screenOf(page, PLAYER)
  await player.getByText('1/5').waitFor()
  await submit(page, '下一步：强化练习')
  await player.getByText('1/3').waitFor()
  await submit(page)
  await expect
    .poll(() => saves())
    .toMatchObject([
      { endpoint: expect.stringMatching(/\/save$/), payload: { IsAssessmentCompleted: true } },
      {
        endpoint: expect.stringMatching(/\/save\/intensifyEmend$/),
        payload: { IsAssessmentCompleted: true },
      },
    ])
  const report = screenOf(page, 'pages/templates/errorCorrection/errorCorrectionReport')
  await report.getByText('订正报告').waitFor()
  await report.getByText('答对 0/3').waitFor()
})

test('nobody learns right or wrong before the answers are published', async () => {
  const page = await openTest('Unit 5 单元检测')
  await option(groupOf(page), 'B').tap()
  await screenOf(page, PLAYER).getByText('2-6/').waitFor()
  await swipe(page, { x: 250 })
  await groupOf(page).getByRole('button', { name: '单题提交' }).tap()
  await groupOf(page)
    .getByText(/^将于：\d+年\d\d月\d\d日\d\d:\d\d公布$/)
    .waitFor()
  for (const text of ['解析', '难度系数']) expect(await groupOf(page).getByText(text).count()).toBe(0)
  expect(
    await groupOf(page)
      .getByRole('img', { name: /正确|错误/ })
      .count(),
  ).toBe(0)
  await submit(page)
  await screenOf(page, REPORT)
    .getByText(/^答案将于.*公布$/)
    .waitFor()
  expect(
    await screenOf(page, REPORT)
      .getByText(/答对 \d/)
      .count(),
  ).toBe(0)
})

test('where answers may not be looked at there is nothing to check', async () => {
  const page = await openTest('Unit 6 随堂测验')
  await option(groupOf(page), 'B').waitFor()
  expect(await page.getByRole('button', { name: /单题提交|整篇提交/ }).count()).toBe(0)
})
