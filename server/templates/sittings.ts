import type { Context } from 'hono'
import type { LaunchData, SubmitData } from '../../src/templates/player/records'
import type { State } from '../state'
import { applyAnswers, belongsTo } from './answers'
import { contentOf } from './builders'
import { spokenScore, spokenType } from './speaking'

/** One pupil's run through one test. */
export interface Sitting {
  test: LaunchData
  /** 1 new, 2 begun, 3 finished; photographed homework also has 4 and 5. */
  statusId: number
  saved?: SubmitData
  finishedAt?: number
  /** For photographed answers: how many requests have asked for the result, and how the analyses fail. */
  looks?: number
  failure?: number
  failures?: number[]
}

export interface Save {
  time: string
  endpoint: string
  userName: string
  test: string
  /** 200, or why it was not taken: 409 for a finished test, 400 for answers to other questions. */
  status: 200 | 400 | 409
  payload: SubmitData
}

export function sittingOf(state: State, key: string, create: () => Sitting) {
  const sitting = state.sittings.get(key) ?? create()
  state.sittings.set(key, sitting)
  return sitting
}

/** A homework is corrected in attempts; the intensified practice after them comes once. */
export const correctionKey = (trackingId: string, type: 'emend' | 'intensifyEmend', attempt = 1) =>
  `${trackingId} ${type} ${attempt}`

/** A module of a workbook may be taken several times, a homework once. */
export const attemptKey = (trackingId: unknown, attempt: unknown = 1) =>
  Number(attempt) > 1 ? `${trackingId} attempt ${attempt}` : String(trackingId)

export const asLeft = ({ test, saved, finishedAt }: Sitting, review = false) =>
  applyAnswers(test, saved, review || finishedAt !== undefined)

/** Questions; the pictures in their texts get whole addresses, as the platform gives them. */
export function answerWith(c: Context, state: State, data: object) {
  const origin = state.origin ?? new URL(c.req.url).origin
  return c.json(JSON.parse(JSON.stringify(data).replaceAll('src=\\"/', `src=\\"${origin}/`)))
}

export async function takeSave(
  c: Context,
  { sittings, saves }: State,
  keyOf: (payload: SubmitData) => string,
) {
  const payload = await c.req.json<SubmitData>()
  const sitting = sittings.get(keyOf(payload))
  if (!sitting) return c.json({ message: 'This test was never launched.' }, 404)
  const status = sitting.finishedAt ? 409 : belongsTo(sitting.test, payload) ? 200 : 400
  saves.push({
    time: new Date().toISOString(),
    endpoint: `${c.req.method} ${c.req.path}`,
    userName: c.get('pupil').user.username,
    test: sitting.test.AssessmentTitle,
    status,
    payload,
  })
  if (status === 200) {
    sitting.saved = payload
    const isDone = payload.IsAssessmentCompleted
    const isPhotographed = isDone && payload.homeworkType === 'OCR'
    sitting.statusId = isPhotographed ? 5 : isDone ? 3 : 2
    if (isPhotographed) Object.assign(sitting, { looks: 0, failure: undefined })
    else if (isDone) sitting.finishedAt = Date.now()
  }
  return c.json({}, status)
}

const LOOKS = 3

/** Reading photographs takes a while: it is done, or has failed, at the third request. */
export function readPhotographs(sitting: Sitting) {
  if (sitting.statusId !== 5 || sitting.failure !== undefined) return
  sitting.looks = (sitting.looks ?? 0) + 1
  if (sitting.looks < LOOKS) return
  sitting.failure = sitting.failures?.shift()
  if (sitting.failure === undefined) Object.assign(sitting, { statusId: 3, finishedAt: Date.now() })
}

/** What the reports say about a finished test. */
export function resultOf(sitting: Sitting) {
  const data = asLeft(sitting)
  const QuestionCategorys = data.QuestionCategorys.map(({ QuestionGroups, ...category }) => ({
    ...category,
    QuestionGroups: QuestionGroups.map(group => {
      const { questions } = contentOf(group)
      return {
        GroupType: group.GroupType,
        QuestionTypeId: questions[0]?.QuestionTypeId,
        QuestionTypeTitle: group.Article?.ArticleTypeTitle ?? questions[0]?.QuestionTypeTitle,
        ...spokenType(group),
        Questions: questions.map(({ QuestionId, QuestionText, IsQuestionCorrect }) => ({
          QuestionId,
          QuestionText,
          CorrectResponse: IsQuestionCorrect === 1 ? 1 : 0,
          currentLevel: IsQuestionCorrect === 1 ? 'A' : 'C',
        })),
      }
    }),
  }))
  const marks = QuestionCategorys.flatMap(({ QuestionGroups }) =>
    QuestionGroups.flatMap(({ Questions }) => Questions.map(({ CorrectResponse }) => CorrectResponse)),
  )
  const correctNum = marks.filter(mark => mark === 1).length
  const share = marks.length ? Math.round((1000 * correctNum) / marks.length) / 10 : 0
  return {
    QuestionCategorys,
    sum: marks.length,
    correctNum,
    score: spokenScore(data) ?? share,
    timeSpent: data.UserTimeSpent,
  }
}

export const clockText = (seconds: number) =>
  [Math.floor(seconds / 60), seconds % 60].map(part => String(part).padStart(2, '0')).join(':')

/** Of a dictation, by the bounds of the homework's card. */
const gradeOf = (score: number) =>
  ['A+', 'A', 'B', 'C'].find((_, index) => score >= [100, 80, 60, 20][index]) ?? 'D'

/** The score report of a test that counts: homework or a module of a workbook. */
export function scoreInfoOf(sitting: Sitting) {
  const result = resultOf(sitting)
  return {
    ...result,
    timeSpent: clockText(result.timeSpent),
    percentScore: result.score,
    userId: sitting.test.UserId,
    CityId: null,
    TotalScore: 100,
    WritingScore: null,
    coin: result.correctNum * 2,
    difficulty: 2.5,
    scoreLevel: gradeOf(result.score),
    standardLevel: 'B',
    imageResourceUUIDList: sitting.saved?.imageResourceUUIDList ?? [],
  }
}
