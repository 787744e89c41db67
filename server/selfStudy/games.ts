import type { Context } from 'hono'
import type { GameLevel, TypeCode } from '../../src/selfStudy/selfStudyService'
import type { Pupil } from '../samplePupils'
import type { Family, GameResult, State } from '../state'
import { GAME_LEVELS } from './gameSamples'
import { paperSchedule } from './papers'

/** What every pupil has reached on earlier days: the first levels of the first textbook's word game. */
const PASSED: Record<string, GameResult> = {
  'MATCHING_WORD 70101': { starCount: 3, timeCost: 31_480 },
  'MATCHING_WORD 70102': { starCount: 2, timeCost: 58_215 },
}

const today = () => new Date().toDateString()
const keyOf = (typeCode: string, levelId: number) => `${typeCode} ${levelId}`

export const bestOf = (
  state: State,
  pupil: Pupil,
  typeCode: string,
  levelId: number,
): GameResult | undefined =>
  state.gameResults.get(pupil)?.get(keyOf(typeCode, levelId)) ?? PASSED[keyOf(typeCode, levelId)]

/** What a pupil has reached in both games, whatever the textbook. */
export const resultsOf = (state: State, pupil: Pupil) =>
  Object.values({ ...PASSED, ...Object.fromEntries(state.gameResults.get(pupil) ?? []) })

const levelsOf = (typeCode: TypeCode, textbookId: number) => GAME_LEVELS[typeCode][textbookId] ?? []
/** An id tells the textbook and the place of its level. */
const idOf = (textbookId: number, index: number) => textbookId * 100 + index + 1

/** Mixes the pieces of a sentence, always in the same way. */
const mixed = <T>(pieces: T[]) => [
  ...pieces.filter((_, index) => index % 2),
  ...pieces.filter((_, index) => index % 2 === 0).reverse(),
]

/** The word game and the sentence game: their levels, and how far each pupil has come. */
export const games: Family = (app, state) => {
  const api = app.basePath('/api/self-study/v1/sec')

  const starsIn = (pupil: Pupil, typeCode: TypeCode, textbookId: number) =>
    levelsOf(typeCode, textbookId)
      .map((_, index) => bestOf(state, pupil, typeCode, idOf(textbookId, index))?.starCount ?? 0)
      .reduce((sum, stars) => sum + stars, 0)

  function records(pupil: Pupil, typeCode: TypeCode, textbookId: number) {
    const total = starsIn(pupil, typeCode, textbookId)
    return levelsOf(typeCode, textbookId).map(({ name, questions }, index): GameLevel => {
      const levelId = idOf(textbookId, index)
      const best = bestOf(state, pupil, typeCode, levelId)
      const before = bestOf(state, pupil, typeCode, levelId - 1)?.starCount ?? 0
      const preLevelScore = index && 2
      const totalScore = index * 2
      const secondsEach = typeCode === 'MATCHING_WORD' ? 5 : 12
      return {
        levelId,
        levelName: name,
        textbookId,
        typeCode,
        isUnLocked: before >= preLevelScore && total >= totalScore,
        isAllowTodayPlay: best?.passedOn !== today(),
        starCount: best?.starCount ?? 0,
        preLevelScore,
        totalScore,
        contentCount: questions.length,
        minTimeCost: questions.length * secondsEach,
        maxTimeCost: questions.length * secondsEach * 3,
        timeCost: best?.timeCost ?? null,
        // Nobody has come to the last one yet.
        maxScoreUserId: index < levelsOf(typeCode, textbookId).length - 1 ? 50_202 + index : null,
        maxScoreUserIconUrl: '',
      }
    })
  }

  const asked = (c: Context) => ({
    typeCode: c.req.query('typeCode') as TypeCode,
    textbookId: Number(c.req.query('textbookId')),
    levelId: Number(c.req.query('levelId')),
  })

  api.get('/gameStatistic/totalPerson', c => {
    const textbookId = Number(c.req.query('textbookId'))
    const played = state.gameResults.size
    const countsOf = (typeCode: TypeCode, others: number) => ({
      [typeCode]: others + played,
      [`${typeCode}_SCHEDULE`]: `${starsIn(c.get('pupil'), typeCode, textbookId)}/${levelsOf(typeCode, textbookId).length * 3}`,
    })
    return c.json({
      ...countsOf('MATCHING_WORD', 1286),
      ...countsOf('MATCHING_SENTENCE', 742),
      SYNTHESIS_SIMULATION: 318,
      SYNTHESIS_SIMULATION_SCHEDULE: paperSchedule(state, c.get('pupil')),
      levelCount: {
        MATCHING_WORD: levelsOf('MATCHING_WORD', textbookId).length,
        MATCHING_SENTENCE: levelsOf('MATCHING_SENTENCE', textbookId).length,
      },
    })
  })

  api.get('/playGame/getLevelList', c => {
    const { typeCode, textbookId } = asked(c)
    const levels = records(c.get('pupil'), typeCode, textbookId)
    return c.json({
      // The map starts at the bottom, so its last level comes first.
      level: levels.reverse(),
      unlockedCount: levels.filter(({ isUnLocked }) => isUnLocked).length,
      allLevelCount: levels.length,
    })
  })

  api.get('/playGame/getLevelQuestions', c => {
    const { typeCode, textbookId, levelId } = asked(c)
    const questions = levelsOf(typeCode, textbookId).find(
      (_, index) => idOf(textbookId, index) === levelId,
    )?.questions
    if (!questions) return c.json({ message: '关卡不存在' }, 404)
    const questionId = (index: number) => levelId * 100 + index
    if (typeCode === 'MATCHING_WORD') {
      return c.json({
        matchingWordQuestions: {
          questionList: questions.map(([questionText], index) => ({
            questionId: questionId(index),
            questionText,
          })),
          questionOptionList: questions.map(([, optionText], index) => ({
            optionId: questionId(index),
            questionId: questionId(index),
            optionText,
          })),
        },
      })
    }
    return c.json({
      matchingSentenceQuestionList: questions.map(([questionText, pieces], index) => ({
        questionText,
        questionOptions: mixed(
          pieces.split('|').map((optionText, place) => ({
            optionId: questionId(index) * 100 + place,
            optionText,
            sortOrder: place + 1,
          })),
        ),
      })),
    })
  })

  api.post('/playGame/saveUserLevelData', async c => {
    const pupil = c.get('pupil')
    const { typeCode, levelId, starCount, timeCost } = await c.req.json<GameLevel & GameResult>()
    const former = bestOf(state, pupil, typeCode, levelId)
    const results = state.gameResults.get(pupil) ?? new Map<string, GameResult>()
    results.set(keyOf(typeCode, levelId), {
      starCount: Math.max(starCount, former?.starCount ?? 0),
      timeCost: Math.min(timeCost, former?.timeCost ?? timeCost),
      passedOn: today(),
    })
    state.gameResults.set(pupil, results)
    return c.json({})
  })

  api.get('/playGame/getCurrAndNextLevel', c => {
    const { typeCode, textbookId, levelId } = asked(c)
    const pupil = c.get('pupil')
    const best = bestOf(state, pupil, typeCode, levelId)
    const levels = records(pupil, typeCode, textbookId)
    return c.json({
      bestHistory: best && { ...best, totalStarCount: starsIn(pupil, typeCode, textbookId) },
      nextLevel: levels.find(level => level.levelId === levelId + 1) ?? null,
    })
  })
}
