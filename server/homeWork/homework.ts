import type { Context } from 'hono'
import type { LaunchData } from '../../src/templates/player/records'
import type { Pupil } from '../samplePupils'
import type { Family } from '../state'
import { applyAnswers, finishedAnswers } from '../templates/answers'
import { contentOf } from '../templates/builders'
import { assessmentIdOf, findHomework, HOMEWORK, launchDataOf, type SampleTest } from '../templates/samples'
import {
  answerWith,
  asLeft,
  attemptKey,
  correctionKey,
  resultOf,
  type Sitting,
  scoreInfoOf,
  sittingOf,
  takeSave,
} from '../templates/sittings'

/** Too long for a number, like those of the homework itself. */
const FIRST_TRACKING_ID = 1_402_338_675_011_223_552n

const trackingIdOf = ({ user }: Pupil, test: SampleTest) =>
  String(FIRST_TRACKING_ID + BigInt(user.ubuserId) * 256n + BigInt(HOMEWORK.indexOf(test) + 1))

const numbersIn = (list = '') => list.split(',').filter(Boolean).map(Number)

/** The homework lists, and the tests behind them. */
export const homework: Family = (app, state) => {
  const api = app.basePath('/api/app-student/v2/sec')

  const deadline = (test: SampleTest) =>
    new Date(state.startedAt).setHours(23 + 24 * (test.due ?? 2), 59, 0, 0)

  function begin(pupil: Pupil, test: SampleTest): Sitting {
    const assessmentId = assessmentIdOf(test)
    const trackingId = trackingIdOf(pupil, test)
    const data: LaunchData = {
      ...launchDataOf(test.title, test.sections, HOMEWORK.indexOf(test) + 1),
      AssessmentId: Number(assessmentId),
      AssessmentIdString: assessmentId,
      SessionUserTrackingId: Number(trackingId),
      SessionUserTrackingIdString: trackingId,
      SessionId: pupil.user.classList[0]?.globalSessionId,
      UserId: pupil.user.ubuserId,
      ...test.launch,
    }
    return { test: data, statusId: 1 }
  }

  const sitting = (pupil: Pupil, test: SampleTest) =>
    sittingOf(state, trackingIdOf(pupil, test), () => {
      const fresh = begin(pupil, test)
      if (!test.wrong) return fresh
      const finishedAt = state.startedAt - 20 * 3_600_000
      return { ...fresh, statusId: 3, saved: finishedAnswers(fresh.test, test.wrong), finishedAt }
    })

  function emendStatus(pupil: Pupil, test: SampleTest) {
    const run = sitting(pupil, test)
    if (!test.requiredEmend || !run.finishedAt) return 'STATUS_NULL'
    const { sum, correctNum } = resultOf(run)
    if (sum === correctNum) return 'STATUS_NO_NEED'
    const corrected = state.sittings.get(correctionKey(trackingIdOf(pupil, test), 'emend'))?.finishedAt
    return corrected ? 'STATUS_HAS_BEEN' : 'STATUS_TO_BE'
  }

  function taskRecord(pupil: Pupil, test: SampleTest) {
    const { test: data, statusId, finishedAt } = sitting(pupil, test)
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
      questionCount: data.QuestionCategorys.flatMap(({ QuestionGroups }) =>
        QuestionGroups.flatMap(group => contentOf(group).questions),
      ).length,
      statusId,
      checked: statusId !== 1,
      endDate: deadline(test) / 1000,
      compeleteDate: finishedAt ? Math.floor(finishedAt / 1000) : null,
      releaseAnswerAtFinish: !test.withheld,
      score: finishedAt ? resultOf(sitting(pupil, test)).score : null,
      avgScoreOfClass: finishedAt ? 82.5 : null,
      totalScore: 100,
      objectiveTotalScore: 100,
      writingTotalScore: 0,
      writingScore: null,
      requiredEmend: Boolean(test.requiredEmend),
      emendStatus: emendStatus(pupil, test),
      emendTypeCode: test.requiredEmend ? 'ERROR_INTENSIFY_QUESTIONS' : null,
      ocrErrorMsg: null,
    }
  }

  /** One row for each deadline. */
  const rowsOf = (pupil: Pupil, tests: SampleTest[]) =>
    [...new Set(tests.map(deadline))].map(time => ({
      time: time / 1000,
      currentServerTime: Math.floor(Date.now() / 1000),
      items: tests.filter(test => deadline(test) === time).map(test => taskRecord(pupil, test)),
    }))

  function list(c: Context, isListed: (test: SampleTest) => boolean) {
    const pupil: Pupil = c.get('pupil')
    const { page = '1', pageSize = '1000', statusIds, sessionIds, subjectIds } = c.req.query()
    const wanted = (ids: string | undefined, id?: number) =>
      numbersIn(ids).length === 0 || numbersIn(ids).includes(id ?? 0)
    const tests = HOMEWORK.filter(test => {
      const { test: data, statusId } = sitting(pupil, test)
      const status = statusId === 3 ? 3 : 2
      return (
        isListed(test) &&
        data.SessionId &&
        wanted(statusIds, status) &&
        wanted(sessionIds, data.SessionId) &&
        wanted(subjectIds, data.SubjectId)
      )
    }).sort((one, other) => deadline(one) - deadline(other))
    const first = (Number(page) - 1) * Number(pageSize)
    return c.json({ rows: rowsOf(pupil, tests.slice(first, first + Number(pageSize))) })
  }

  api.get('/currentAssessments', c => list(c, test => deadline(test) >= Date.now()))
  api.get('/historyAssessments', c => list(c, test => deadline(test) < Date.now()))

  api.get('/getSpecificAssessment', c => {
    const test = findHomework(c.req.query('assessmentId'))
    return c.json(test ? rowsOf(c.get('pupil'), [test]) : null)
  })

  /** The ids have to be exact: a rounded one finds no test. */
  function asked(c: Context, idField = 'assessmentId') {
    const pupil: Pupil = c.get('pupil')
    const { [idField]: assessmentId, sessionUserTrackingId } = c.req.query()
    const test = findHomework(assessmentId)
    if (test && trackingIdOf(pupil, test) === sessionUserTrackingId) return { pupil, test }
    const message = `No homework has ${idField} ${assessmentId} and sessionUserTrackingId ${sessionUserTrackingId}.`
    return { missing: c.json({ message }, 404) }
  }

  function launch(c: Context, { review = false, again = false } = {}) {
    const { pupil, test, missing } = asked(c)
    if (missing) return missing
    if (test.refused) return c.json({ message: 'This homework is not open yet.' }, 403)
    if (again) state.sittings.set(trackingIdOf(pupil, test), begin(pupil, test))
    return answerWith(c, state, asLeft(sitting(pupil, test), review))
  }

  api.get('/launchTheAssessmentHomework', c => launch(c))
  api.get('/launchTheHomeworkReview', c => launch(c, { review: true }))
  api.get('/reLaunchHomework', c => launch(c, { again: true }))

  /** Teachers look at a test without an account of this platform. */
  app.get('/wechat/api/APITeacher/GetTeacherReviewAssessmentData', c => {
    const test = findHomework(c.req.query('homeworkAssessmentId'))
    if (!test) return c.json({ message: 'There is no such homework.' }, 404)
    const data = launchDataOf(test.title, test.sections, HOMEWORK.indexOf(test) + 1)
    return answerWith(c, state, applyAnswers({ ...data, ...test.launch }, undefined, true))
  })

  /** Workbook modules are saved here, too. */
  api.post('/saveTheAssessmentHomework', c =>
    takeSave(c, state, ({ SessionUserTrackingIdString, AttemptNo }) =>
      attemptKey(SessionUserTrackingIdString, AttemptNo),
    ),
  )

  app.post('/api/homework/v1/sec/updUserTrackingStatus', c => {
    const run = state.sittings.get(c.req.query('sessionUserTrackingId') ?? '')
    if (!run) return c.json({ message: 'There is no such homework.' }, 404)
    if (!run.finishedAt) run.statusId = c.req.query('statusCode') === 'NOT_UPLOADED' ? 4 : 2
    return c.json({})
  })

  api.get('/getHomeworkScoreInfo', c => {
    const { pupil, test, missing } = asked(c, 'homeworkAssessmentId')
    if (missing) return missing
    return c.json({
      ...scoreInfoOf(sitting(pupil, test)),
      requiredEmend: Boolean(test.requiredEmend),
      emendStatus: emendStatus(pupil, test),
    })
  })
}
