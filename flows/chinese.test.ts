import { expect, test } from 'vitest'
import { answerDialog, platform, readAlert } from './app'
import {
  groupOf,
  homework,
  jumpTo,
  numbersOf,
  openTest,
  option,
  PRACTISED,
  questionIn,
  saves,
  swipe,
} from './player'

test('a Chinese article with its word box, between two questions', async () => {
  const { checkAnswerFirstTime, ...guides } = PRACTISED
  const page = await openTest('《春》课后练习', guides)
  const shows = (numbers: string) => expect.poll(() => numbersOf(page)).toBe(numbers)
  await option(groupOf(page), 'B').tap()
  await shows('2-4')

  const choose = (index: number, letter: string) => option(questionIn(groupOf(page), index), letter).tap()
  const places = () => groupOf(page).locator('.place').allInnerTexts()
  await groupOf(page).getByRole('button', { name: '展开题目' }).tap()
  await choose(0, 'B')
  expect(await places()).toEqual(['鲜艳', '3', '4'])
  await questionIn(groupOf(page), 1).waitFor()
  await expect.poll(() => saves()).toHaveLength(2)
  await choose(1, 'A')
  await choose(2, 'C')

  await swipe(page, { x: -250 }, groupOf(page).locator('.split-article'))
  await shows('5')
  await swipe(page, { x: 250 })
  await shows('2-4')
  expect(await places()).toEqual(['鲜艳', '渐渐', '飞快'])

  await groupOf(page).locator('.place').last().tap()
  const check = (whole: string) => groupOf(page).getByRole('button', { name: whole }).tap()
  await check('整篇提交')
  await page.getByText('整篇提交后，你对本题的').waitFor()
  await answerDialog(page, '确定')
  await groupOf(page).locator('.place-wrong', { hasText: '鲜艳' }).waitFor()
  await groupOf(page).locator('.place-right', { hasText: '飞快' }).waitFor()
  await groupOf(page).getByText('答对了！跑得快').waitFor()

  await jumpTo(page, 1)
  await check('单题提交')
  await groupOf(page).getByText('已提交').waitFor()
  await jumpTo(page, 5)
  await platform.fail('/saveTheAssessmentHomework', 500)
  await check('单题提交')
  expect(await readAlert(page)).toBe('查看答案失败')
  await check('单题提交')
  await groupOf(page).getByText('未作答').waitFor()
  // With its last answers revealed the test is over: nobody is asked about leaving.
  await page.goBack()
  await homework(page, '《春》课后练习').getByText('作业报告').waitFor()
})
