import { expect, test } from 'vitest'
import { screenOf } from './app'
import { groupOf, jumpTo, openTest, option, PLAYER, swipe } from './player'

const NEXT = { x: -250 }
const BACK = { x: 250 }

test('a finger on the questions moves them first, then the groups, and at the very end the answer sheet', async () => {
  const page = await openTest('词句配对练习')
  const player = screenOf(page, PLAYER)
  const panel = () => groupOf(page).locator('[data-guide="panel"]')
  const question = () => groupOf(page).locator('.question-slider .swiper-slide:not([inert])')
  /** The question stands still: a finger that catches it on its way moves it on, not the group. */
  const stands = async (number: string) => {
    await question().getByText(number).waitFor()
    await expect.poll(async () => (await question().boundingBox())?.x).toBe(0)
  }
  const raise = async () => {
    await groupOf(page).getByRole('button', { name: '展开题目' }).tap()
    await expect.poll(async () => (await panel().boundingBox())?.height).toBeGreaterThan(300)
  }

  await raise()
  await swipe(page, NEXT, panel())
  await stands('2.')
  await swipe(page, BACK, panel())
  await stands('1.')

  for (const next of ['2.', '3.']) {
    await option(question(), 'A').tap()
    await stands(next)
  }
  await swipe(page, NEXT, panel())
  await stands('4.')
  await swipe(page, NEXT, panel())
  await player.getByText('5-8/11').waitFor()

  await swipe(page, NEXT)
  await player.getByText('9-11/11').waitFor()
  await raise()
  for (const next of ['10.', '11.']) {
    await swipe(page, NEXT, panel())
    await stands(next)
  }
  expect(await player.getByText('全部提交').isVisible()).toBe(false)
  await swipe(page, NEXT, panel())
  await player.getByText('全部提交').waitFor()
})

test('the answer sheet leads to the very question, however far away', async () => {
  const page = await openTest('期中综合复习')
  for (const [number, group] of [
    [24, '22-26/132'],
    [21, '21/132'],
    [26, '22-26/132'],
  ] as const) {
    await jumpTo(page, number)
    await screenOf(page, PLAYER).getByText(group).waitFor()
    await groupOf(page).getByText(`${number}.`, { exact: true }).waitFor({ state: 'attached' })
  }
  await groupOf(page).getByRole('button', { name: '展开题目' }).tap()
  await groupOf(page).locator('.question-slider .swiper-slide:not([inert])').getByText('26.').waitFor()
})
