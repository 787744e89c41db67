import type { Context } from 'hono'
import type { Pupil } from '../samplePupils'
import type { Family } from '../state'
import { contentOf } from '../templates/builders'
import { findHomework, HOMEWORK, type SampleTest } from '../templates/samples'
import { readPhotographs, resultOf } from '../templates/sittings'
import { classOf, deadlineOf, emendStatus, runOf } from './runs'

/** The kind of group that a teacher marks. */
const WRITING = 30

const numbersIn = (list = '') => list.split(',').filter(Boolean).map(Number)

/** The pupil's current and past homework. */
export const taskLists: Family = (app, state) => {
  const api = app.basePath('/api/app-student/v2/sec')

  function taskRecord(pupil: Pupil, test: SampleTest) {
    const run = runOf(state, pupil, test)
    const { test: data, statusId, finishedAt } = run
    const groups = data.QuestionCategorys.flatMap(({ QuestionGroups }) => QuestionGroups)
    const isOnlyWritten = groups.every(({ GroupType: type }) => type === WRITING)
    return {
      assessmentId: data.AssessmentId,
      assessmentIdString: data.AssessmentIdString,
      sessionUserTrackingId: data.SessionUserTrackingId,
      sessionUserTrackingIdString: data.SessionUserTrackingIdString,
      sessionId: data.SessionId,
      userId: pupil.user.ubuserId,
      title: test.title,
      subjectId: data.SubjectId,
      homeworkType: 'NORMAL',
      isOral: false,
      templateType: 2,
      AssessmentType: data.AssessmentType,
      personality: 0,
      optional: true,
      questionCount: groups.flatMap(group => contentOf(group).questions).length,
      statusId,
      checked: statusId !== 1,
      endDate: deadlineOf(state, test) / 1000,
      compeleteDate: finishedAt ? Math.floor(finishedAt / 1000) : null,
      releaseAnswerAtFinish: !test.withheld,
      score: finishedAt ? resultOf(run).score : null,
      // A sum over 42 pupils, which the platform does not round.
      avgScoreOfClass: finishedAt ? (3000 + ((HOMEWORK.indexOf(test) * 37) % 900)) / 42 : null,
      totalScore: 100,
      objectiveTotalScore: isOnlyWritten ? 0 : 100,
      writingTotalScore: data.WritingTotalScore,
      writingScore: null,
      requiredEmend: Boolean(test.emendTypeCode),
      emendStatus: emendStatus(state, pupil, test),
      emendTypeCode: test.emendTypeCode ?? null,
      ocrErrorMsg: run.failure === undefined ? null : { code: run.failure },
      ...test.record,
    }
  }

  /** One row for each deadline. */
  const rowsOf = (pupil: Pupil, tests: SampleTest[]) =>
    [...new Set(tests.map(test => deadlineOf(state, test)))].map(time => ({
      time: time / 1000,
      currentServerTime: Math.floor(Date.now() / 1000),
      items: tests.filter(test => deadlineOf(state, test) === time).map(test => taskRecord(pupil, test)),
    }))

  function list(c: Context, isPast: boolean) {
    const pupil: Pupil = c.get('pupil')
    const { page = '1', pageSize = '1000', statusIds, sessionIds, subjectIds, mostLastFlag } = c.req.query()
    const wanted = (ids: string | undefined, id = 0) => !numbersIn(ids).length || numbersIn(ids).includes(id)
    const tests = HOMEWORK.filter(test => {
      const session = classOf(pupil, test)
      const isOver = deadlineOf(state, test) < Date.now()
      if (isOver !== isPast || !session || !wanted(sessionIds, session)) return false
      const { statusId, test: data } = runOf(state, pupil, test)
      return wanted(statusIds, statusId === 3 ? 3 : 2) && wanted(subjectIds, data.SubjectId)
    }).sort((one, other) => (deadlineOf(state, one) - deadlineOf(state, other)) * (isPast ? -1 : 1))
    const first = (Number(page) - 1) * Number(pageSize)
    const shown = tests.slice(first, first + Number(pageSize))
    // The home page shows the last one first.
    return c.json({ rows: rowsOf(pupil, mostLastFlag ? shown.reverse() : shown) })
  }

  for (const variant of ['', 'ForWechatFamily']) {
    api.get(`/currentAssessments${variant}`, c => list(c, false))
    api.get(`/historyAssessments${variant}`, c => list(c, true))
  }

  api.get('/getSpecificAssessment', c => {
    const test = findHomework(c.req.query('assessmentId'))
    if (!test) return c.json(null)
    readPhotographs(runOf(state, c.get('pupil'), test))
    return c.json(rowsOf(c.get('pupil'), [test]))
  })
}
