import type { Context } from 'hono'
import type { Pupil } from '../samplePupils'
import type { Family, State } from '../state'
import { finishedAnswers } from '../templates/answers'
import { launchDataOf } from '../templates/samples'
import {
  answerWith,
  asLeft,
  clockText,
  resultOf,
  type Sitting,
  sittingOf,
  takeSave,
} from '../templates/sittings'
import { crowdOf } from './crowd'
import {
  citiesOf,
  LOOKUPS,
  PAPERS,
  PROVINCES,
  type SamplePaper,
  TAG_HEADERS,
  TAG_LINES,
} from './paperSamples'

const HOUR = 3_600_000
const isToday = (time = 0) => new Date(time).toDateString() === new Date().toDateString()

const LEVELS = ['入门', '进阶', '熟练', '优秀', '卓越']
const levelOf = (score: number) => LEVELS[Math.min(4, Math.max(0, Math.floor(score / 20)))]
const starsOf = (score: number) => [60, 75, 90].filter(least => score >= least).length

const keyOf = ({ user }: Pupil, suitId: unknown, attempt: number) =>
  `paper ${suitId} ${user.ubuserId} ${attempt}`

const begin = (pupil: Pupil, { suitId, suitName, sections }: SamplePaper): Sitting => ({
  test: {
    ...launchDataOf(suitName, sections, suitId),
    SuitId: suitId,
    UserId: pupil.user.ubuserId,
    TimerMode: 2,
    TimerDuration: 2700,
  },
  statusId: 1,
})

/** All that a pupil has made of a paper, the newest last. */
function attemptsAt(state: State, pupil: Pupil, paper: SamplePaper) {
  const first = sittingOf(state, keyOf(pupil, paper.suitId, 1), () => {
    const fresh = begin(pupil, paper)
    if (!paper.wrong) return fresh
    const finishedAt = state.startedAt - 72 * HOUR
    return { ...fresh, statusId: 3, saved: finishedAnswers(fresh.test, paper.wrong), finishedAt }
  })
  const attempts = [first]
  for (;;) {
    const next = state.sittings.get(keyOf(pupil, paper.suitId, attempts.length + 1))
    if (!next) return attempts
    attempts.push(next)
  }
}

/** The results of a paper, the newest first. */
const resultsOf = (state: State, pupil: Pupil, paper: SamplePaper) =>
  attemptsAt(state, pupil, paper)
    .filter(({ finishedAt }) => finishedAt)
    .map(sitting => ({ ...resultOf(sitting), finishedAt: sitting.finishedAt ?? 0 }))
    .reverse()

export const rivalsAt = ({ suitId }: SamplePaper) => crowdOf(`paper ${suitId}`, 8)

/** How a pupil did the last time. */
export function standingAt(state: State, pupil: Pupil, paper: SamplePaper) {
  const [latest] = resultsOf(state, pupil, paper)
  return latest && { starCount: starsOf(latest.score), seconds: latest.timeSpent }
}

export const paperStars = (state: State, pupil: Pupil) =>
  PAPERS.reduce((sum, paper) => sum + (standingAt(state, pupil, paper)?.starCount ?? 0), 0)

/** How far a pupil has come with the papers, as the tab shows it. */
export const paperSchedule = (state: State, pupil: Pupil) =>
  `${paperStars(state, pupil)}/${PAPERS.length * 3}`

export const findPaper = (suitId: unknown) => PAPERS.find(paper => paper.suitId === Number(suitId))

/** Mock examinations that pupils take by themselves, once a day each. */
export const papers: Family = (app, state) => {
  const api = app.basePath('/api/self-study/v1/sec')
  const paperOf = (c: Context) => findPaper(c.req.query('suitId')) as SamplePaper

  function rowOf(pupil: Pupil, paper: SamplePaper) {
    const [latest] = resultsOf(state, pupil, paper)
    return {
      suitId: paper.suitId,
      suitName: paper.suitName,
      score: latest?.score ?? null,
      stars: latest ? starsOf(latest.score) : null,
      isFirstLevel: latest?.score === 100,
      isSubmittedToday: isToday(latest?.finishedAt),
      isSubmitted: Boolean(latest),
      statusId: latest ? 3 : attemptsAt(state, pupil, paper)[0].statusId,
    }
  }

  function wanted(c: Context) {
    const { provinceId, cityId, yearTagLineId, suitType } = c.req.query()
    const fits = (choice: string, value: unknown) => !choice || choice === String(value)
    return PAPERS.filter(
      paper =>
        fits(provinceId, Math.floor(paper.cityId / 100)) &&
        fits(cityId, paper.cityId) &&
        fits(yearTagLineId, paper.year - 1900) &&
        fits(suitType, paper.suitType),
    ).map(paper => rowOf(c.get('pupil'), paper))
  }

  api.get('/getComprehensiveExercisesList', c => {
    const { page, pageSize } = c.req.query()
    const first = (Number(page) - 1) * Number(pageSize)
    return c.json({ rows: wanted(c).slice(first, first + Number(pageSize)) })
  })
  api.get('/getTheProportion', c => {
    const rows = wanted(c)
    return c.json({ proportion: `${rows.filter(({ isSubmitted }) => isSubmitted).length}/${rows.length}` })
  })
  api.get('/getSpecificExercises', c => c.json(rowOf(c.get('pupil'), paperOf(c))))

  api.get('/launchComprehensiveExercises', c => {
    const pupil: Pupil = c.get('pupil')
    const paper = paperOf(c)
    const attempts = attemptsAt(state, pupil, paper)
    const last = attempts[attempts.length - 1]
    if (!last.finishedAt) return answerWith(c, state, asLeft(last))
    if (isToday(last.finishedAt)) return c.json({ message: 'Come back tomorrow.' }, 403)
    const next = keyOf(pupil, paper.suitId, attempts.length + 1)
    return answerWith(c, state, asLeft(sittingOf(state, next, () => begin(pupil, paper))))
  })
  api.get('/launchExercisesReview', c => {
    const finished = attemptsAt(state, c.get('pupil'), paperOf(c)).findLast(({ finishedAt }) => finishedAt)
    return finished
      ? answerWith(c, state, asLeft(finished, true))
      : c.json({ message: 'Not taken yet.' }, 404)
  })
  api.post('/saveComprehensiveExercises', c =>
    takeSave(c, state, ({ SuitId }) => {
      const paper = findPaper(SuitId) as SamplePaper
      return keyOf(c.get('pupil'), SuitId, attemptsAt(state, c.get('pupil'), paper).length)
    }),
  )

  api.get('/getExercisesScoreInfo', c => {
    const results = resultsOf(state, c.get('pupil'), paperOf(c))
    const [latest, ...earlier] = results
    if (!latest) return c.json({ message: 'Not taken yet.' }, 404)
    const byScore = (earlier.length ? earlier : results).toSorted((one, other) => other.score - one.score)
    return c.json({
      score: latest.score,
      // The best and the worst before this time.
      maxScore: byScore[0].score,
      minScore: byScore[byScore.length - 1].score,
      maxScoreTimeSpend: clockText(byScore[0].timeSpent),
      stars: starsOf(latest.score),
      isFirstLevel: latest.score === 100,
      isFirstSubmit: !earlier.length,
      isSubmittedToday: isToday(latest.finishedAt),
      timeSpent: clockText(latest.timeSpent),
      correctNum: latest.correctNum,
      sum: latest.sum,
      difficulty: 2.5,
      QuestionCategorys: latest.QuestionCategorys,
    })
  })

  api.get('/getExercisesAnalysis', c => {
    const paper = paperOf(c)
    const [latest] = resultsOf(state, c.get('pupil'), paper)
    if (!latest) return c.json({ message: 'Not taken yet.' }, 404)
    const crowd = rivalsAt(paper)
    const levels = [...crowd.map((_, place) => levelOf(104 - 0.6 * place)), levelOf(latest.score)]
    const kinds = latest.QuestionCategorys.map(({ CategoryTitle, QuestionGroups }) => {
      const answers = QuestionGroups.flatMap(({ Questions }) => Questions)
      const right = answers.filter(({ CorrectResponse }) => CorrectResponse === 1)
      return { type: CategoryTitle, accuracy: Math.round((100 * right.length) / answers.length) }
    })
    const avgTotalSecond = Math.round(crowd.reduce((sum, { seconds }) => sum + seconds, 0) / crowd.length)
    return c.json({
      wholeLevels: LEVELS.map(level => ({ level, count: levels.filter(each => each === level).length })),
      myLevel: levelOf(latest.score),
      myAccuracies: kinds,
      avgAccuracies: kinds.map((_, index) => ({ accuracy: 62 + ((paper.suitId + 7 * index) % 25) })),
      myTotalSecond: latest.timeSpent,
      avgTotalSecond,
      myTimeSpend: clockText(latest.timeSpent),
      avgTimeSpend: clockText(avgTotalSecond),
    })
  })

  app.get('/api/cms-infra/v1/sec/getProvinces', c => c.json(PROVINCES))
  app.get('/api/cms-infra/v1/sec/region/queryDistrictCity', c =>
    c.json({ rows: citiesOf(Number(c.req.query('provinceId'))) }),
  )
  const repository = app.basePath('/api/cmsrepository/v1/sec')
  repository.get('/listTagHeader', c => c.json(TAG_HEADERS))
  repository.get('/listTagLine', c => c.json(c.req.query('tagHeaderId') === '12' ? TAG_LINES : []))
  repository.get('/listLookupValues', c => c.json(LOOKUPS))
}
