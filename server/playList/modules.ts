/*
 * Serves single modules of the workbooks: when they close, which attempts are finished, and the
 * launching, reviewing and scoring of one attempt. Apart from the lookup of a tracking id, the
 * handlers start from `asked`, which turns the query into the module, its standing and the
 * attempt. It gives undefined for an unknown tracking id, and the handlers answer that with a 404.
 * Launching is the one handler here that can open a new attempt.
 */
import type { Context } from 'hono'
import type { Family } from '../state'
import { answerWith, asLeft, attemptKey, resultOf, scoreInfoOf, sittingOf } from '../templates/sittings'
import { begin, dueDateOf, idsOf, standing } from './attempts'
import { COURSES, modulesOf } from './samples'

/** The platform writes its times eight hours early. */
const writtenTime = (time = 0) => `/Date(${time - 8 * 3_600_000})/`

/** The tests of the workbooks, and what came of each attempt. */
export const modules: Family = (app, state) => {
  const api = app.basePath('/api/app-student/v2/sec')
  const notFound = (c: Context) => c.json({ message: 'There is no such module, or no such attempt.' }, 404)

  /** By the pupil's tracking record, whose id has to be exact. */
  function asked(c: Context) {
    const { sessionUserTrackingId, attemptNo } = c.req.query()
    const pupil = c.get('pupil')
    const module = COURSES.flatMap(modulesOf).find(
      each => idsOf(pupil, each).trackingId === sessionUserTrackingId,
    )
    if (!module) return undefined
    const reached = standing(state, pupil, module)
    // attemptNo counts from 1. A missing, zero or too high number leaves `attempt` undefined while
    // the rest is still filled in, which launching needs to open the next attempt.
    return { pupil, module, ...reached, attempt: reached.attempts[Number(attemptNo) - 1] }
  }

  app.get('/api/course/v1/sec/getModuleAndTrackingDetail', c => {
    const found = asked(c)
    return found ? c.json([{ dueDate: dueDateOf(state, found.module) }]) : notFound(c)
  })

  api.get('/getAssessmentDetails', c => {
    const found = asked(c)
    if (!found) return notFound(c)
    const { assessmentId, courseId, courseSessionId } = idsOf(found.pupil, found.module)
    if (c.req.query('assessmentId') !== assessmentId) return notFound(c)
    // Numbered while the oldest is first and reversed afterwards, so two finished attempts come
    // out as 2, 1.
    const rows = found.finished.map((attempt, index) => ({
      AttemptNo: index + 1,
      PerscentScore: resultOf(attempt).score,
      CompleteTime: writtenTime(attempt.finishedAt),
      CourseId: courseId,
      ModuleId: found.module.id,
      AssessmentId: Number(assessmentId),
      AssessmentIdString: assessmentId,
      CourseSessionId: courseSessionId,
    }))
    return c.json(rows.reverse())
  })

  api.get('/launchTheAssessmentPlaylist', c => {
    const found = asked(c)
    if (!found) return notFound(c)
    const { pupil, module, attempt, finished, attemptsLeft } = found
    // An attempt that exists is given back, open or finished, before the limit is looked at.
    if (attempt) return answerWith(c, state, asLeft(attempt))
    const attemptNo = Number(c.req.query('attemptNo'))
    // With one attempt finished, only number 2 passes, and only if attemptsLeft is not 0.
    if (attemptNo !== finished.length + 1 || attemptsLeft === 0) {
      return c.json({ message: `This module has no attempt ${attemptNo}.` }, 403)
    }
    const key = attemptKey(idsOf(pupil, module).trackingId, attemptNo)
    const begun = sittingOf(state, key, () => ({ test: begin(pupil, module), statusId: 2 }))
    return answerWith(c, state, asLeft(begun))
  })

  api.get('/launchThePlaylistReview', c => {
    const attempt = asked(c)?.attempt
    return attempt ? answerWith(c, state, asLeft(attempt, true)) : notFound(c)
  })

  api.get('/getPlaylistUserTrackingBy', c => {
    // Searched by the module's own number, since the tracking id is what is being asked for.
    const module = COURSES.flatMap(modulesOf).find(({ id }) => id === Number(c.req.query('moduleId')))
    if (!module) return notFound(c)
    return c.json({ sessionUserTrackingIdString: idsOf(c.get('pupil'), module).trackingId })
  })

  api.get('/getPlaylistScoreInfo', c => {
    const attempt = asked(c)?.attempt
    // An open attempt has no finishedAt and gets the same 404 as a missing one.
    return attempt?.finishedAt ? c.json(scoreInfoOf(attempt)) : notFound(c)
  })
}
