import { expect, test } from 'vitest'
import { GAME_LEVELS } from '../server/selfStudy/gameSamples'
import { openHome, screenOf } from './app'

const FOLDER = 'pages/selfStudy/vocabularyConnect'
const [LEVEL] = GAME_LEVELS.MATCHING_SENTENCE[701]
const [questionText, translation] = LEVEL.questions[0]
const PIECES = translation.split('|')

/** A visit that ended at the last sentence. */
const KEPT = {
  levelId: 70101,
  templateData: {
    vocConnectDealData: {
      questionText,
      questionOptions: PIECES.map((optionText, optionId) => ({ optionId, optionText, sortOrder: optionId })),
    },
    answerData: { answerSelf: [], questionTotalCount: 4, questionCorrectCount: 3, duration: 30 },
    matchingSentenceQuestionList: [],
  },
}

test('a pupil goes on with a level, puts a sentence right and wins', async () => {
  const page = await openHome({ storage: { modelIdentity: JSON.stringify({ powerStar: true }) } })
  await page.evaluate(
    kept => localStorage.setItem('vocabularyConnectTemplateData_701', kept),
    JSON.stringify([KEPT]),
  )
  const home = screenOf(page, 'pages/home')
  await home.getByRole('tab', { name: 'Tolvane星球' }).tap()
  await home.getByRole('button', { name: '连词成句' }).tap()
  const level = screenOf(page, `${FOLDER}/gameStage`).getByRole('button', { name: LEVEL.name })
  await level.tap()

  const game = screenOf(page, `${FOLDER}/template`)
  const [answer, pool] = [game.locator('.answer'), game.locator('.pool')]
  const check = game.getByRole('button', { name: '检查' })
  const place = async (pieces: string[]) => {
    for (const name of pieces) await pool.getByRole('button', { name, exact: true }).tap()
  }
  await game.getByText('3/4', { exact: true }).waitFor()
  await place([...PIECES].reverse())
  await check.tap()
  await game.getByRole('status').getByText(PIECES.join(' ')).waitFor()
  await game.getByRole('status').getByText('哎呀，不对哦').waitFor({ state: 'hidden' })

  const [first, ...others] = PIECES
  await place([others[0], first])
  await answer.getByRole('button', { name: others[0], exact: true }).tap()
  await expect.poll(() => answer.getByRole('button').allInnerTexts()).toEqual([first])
  expect(await check.isDisabled()).toBe(true)
  await place(others)
  await check.tap()
  await screenOf(page, `${FOLDER}/gameResult`).getByText('恭喜你已完成闯关').waitFor()
  await page.goBack()
  await level.getByText('今日已闯关').waitFor()
})
