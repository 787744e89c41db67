import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { GAME_LEVELS } from '../server/selfStudy/gameSamples'
import { openHome, platform, robbedButtons, screenOf, seeGuides } from './app'

const MAP = 'pages/selfStudy/vocabularyEliminate/gameStage'
const GAME = 'pages/selfStudy/vocabularyEliminate/template'
const RESULT = 'pages/selfStudy/vocabularyEliminate/gameResult'

const LEVEL = GAME_LEVELS.MATCHING_WORD[701][2]
const MEANINGS = new Map(LEVEL.questions)

const dialog = (page: Page) => page.getByRole('alertdialog')

async function openTab(page: Page) {
  await screenOf(page, 'pages/home').getByRole('tab', { name: 'Tolvane星球' }).tap()
}

/** The cards on one side, from top to bottom; those that are vanishing count no longer. */
const side = (page: Page, index: number) =>
  screenOf(page, GAME).locator('.board-side').nth(index).locator('.word:enabled')
const wordsOf = (page: Page) => side(page, 0).allInnerTexts()

async function match(page: Page, word: string, meaning = MEANINGS.get(word) ?? '') {
  await side(page, 0).getByText(word, { exact: true }).tap()
  await side(page, 1).getByText(meaning, { exact: true }).tap()
}

test('a pupil plays a level, leaves it, comes back and wins its stars', async () => {
  const page = await openHome()
  const home = screenOf(page, 'pages/home')
  await openTab(page)
  await seeGuides(page, '每闯一关，都能赢得能力星')
  await home.getByRole('button', { name: '人教版英语 七年级上册' }).waitFor()
  await home.getByText('获星进度：5/18').waitFor()

  await home.getByRole('button', { name: '词汇消消乐' }).tap()
  const map = screenOf(page, MAP)
  await map.getByText('3/6').waitFor()
  await map.getByRole('button', { name: '未解锁' }).last().tap()
  await dialog(page).getByText('上一关卡达到2颗星且总星数达到6颗方可解锁下一关').waitFor()
  await dialog(page).getByRole('button', { name: '知道了' }).tap()

  await map.getByRole('button', { name: LEVEL.name }).tap()
  const game = screenOf(page, GAME)
  await game.getByText('0/12', { exact: true }).waitFor()
  const [first, second, ...others] = await wordsOf(page)
  await match(page, first, MEANINGS.get(second))
  await game.getByRole('status').getByText('哎呀，不对哦').waitFor()
  await game
    .getByRole('status')
    .getByText(`${first} ${MEANINGS.get(first)}`)
    .waitFor()
  await game.getByRole('status').getByText('哎呀，不对哦').waitFor({ state: 'hidden' })
  await match(page, second)
  await game.getByText('1/12', { exact: true }).waitFor()
  // The pair has vanished by then.
  await page.waitForTimeout(500)
  expect(await robbedButtons(game)).toEqual([])

  await page.goBack()
  await dialog(page).getByText('退出后将保留本关进度').waitFor()
  await dialog(page).getByRole('button', { name: '确定' }).tap()
  await map.getByRole('button', { name: LEVEL.name }).tap()
  await game.getByText('1/12', { exact: true }).waitFor()
  expect(await wordsOf(page)).toEqual(others)

  const result = screenOf(page, RESULT)
  for (let left = LEVEL.questions.length - 1; left > 0; left--) {
    await expect.poll(() => wordsOf(page)).not.toEqual([])
    const [word] = await wordsOf(page)
    await match(page, word)
    if (left > 1) await game.getByText(`${LEVEL.questions.length - left + 1}/12`, { exact: true }).waitFor()
  }
  await result.getByText('恭喜你已完成闯关').waitFor()
  await result.getByText(/获得[一两三]颗能力星/).waitFor()
  await result.getByText(/用时:.*秒/).waitFor()
  await result.getByText('TOP3').waitFor()
  // This level counts as won, even if the pupil goes back before the next one has loaded.
  await platform.fail('getLevelQuestions', 200, { delay: 30_000 })
  await result.getByRole('button', { name: '下一关' }).tap()
  await game.getByText(/^0\//).waitFor()
  await page.goBack()
  await map.getByRole('button', { name: LEVEL.name }).getByText('今日已闯关').waitFor()
  await map.getByRole('button', { name: LEVEL.name }).tap()
  await dialog(page).getByText('请明日再来').waitFor()
  await dialog(page).getByRole('button', { name: '知道了' }).tap()
  await page.goBack()
  await home.getByText(/获星进度：[678]\/18/).waitFor()
})

test('a result that does not arrive closes the level, and its last deal can be played again', async () => {
  const page = await openHome({ storage: { modelIdentity: JSON.stringify({ powerStar: true }) } })
  await openTab(page)
  await screenOf(page, 'pages/home').getByRole('button', { name: '词汇消消乐' }).tap()
  const map = screenOf(page, MAP)
  await map.getByRole('button', { name: LEVEL.name }).tap()
  await platform.fail('saveUserLevelData', 500)
  const game = screenOf(page, GAME)
  for (let done = 1; done <= LEVEL.questions.length; done++) {
    await expect.poll(() => wordsOf(page)).not.toEqual([])
    const [word] = await wordsOf(page)
    await match(page, word)
    if (done < LEVEL.questions.length) await game.getByText(`${done}/12`, { exact: true }).waitFor()
  }
  await dialog(page).getByText('哎呀出错了，请重新进入继续答题').waitFor()
  await dialog(page).getByRole('button', { name: '确定' }).tap()
  await map.getByRole('button', { name: LEVEL.name }).tap()
  await game.getByText('10/12', { exact: true }).waitFor()
  expect(await wordsOf(page)).toHaveLength(2)
})
