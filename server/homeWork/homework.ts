import type { Context } from 'hono'
import type { Pupil } from '../samplePupils'
import type { Family } from '../state'
import { findHomework } from '../templates/samples'
import { answerWith, asLeft, attemptKey, scoreInfoOf, takeSave } from '../templates/sittings'
import { begin, emendStatus, runOf, sampleRun, trackingIdOf } from './runs'

/** Opens and saves the tests of the lists. */
export const homework: Family = (app, state) => {
  const api = app.basePath('/api/app-student/v2/sec')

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
    return answerWith(c, state, asLeft(runOf(state, pupil, test), review))
  }

  api.get('/launchTheAssessmentHomework', c => launch(c))
  api.get('/launchTheHomeworkReview', c => launch(c, { review: true }))
  api.get('/reLaunchHomework', c => launch(c, { again: true }))

  /** Teachers look at a test without an account of this platform. */
  app.get('/wechat/api/APITeacher/GetTeacherReviewAssessmentData', c => {
    const test = findHomework(c.req.query('homeworkAssessmentId'))
    if (!test) return c.json({ message: 'There is no such homework.' }, 404)
    return answerWith(c, state, asLeft(sampleRun(test)))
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

  api.get('/getHomeworkUserTrackingBy', c => {
    const test = findHomework(c.req.query('homeworkAssessmentId'))
    if (!test) return c.json({ message: 'There is no such homework.' }, 404)
    return c.json({ sessionUserTrackingIdString: trackingIdOf(c.get('pupil'), test) })
  })

  api.get('/getHomeworkScoreInfo', c => {
    const { pupil, test, missing } = asked(c, 'homeworkAssessmentId')
    if (missing) return missing
    return c.json({
      ...scoreInfoOf(runOf(state, pupil, test)),
      requiredEmend: Boolean(test.emendTypeCode),
      emendStatus: emendStatus(state, pupil, test),
    })
  })
}
