import type { Context } from 'hono'
import type { LaunchData } from '../../src/templates/player/records'
import type { Family, State } from '../state'
import { wrongQuestions } from './answers'
import { findHomework, INTENSIFIED_PRACTICE, launchDataOf } from './samples'
import { answerWith, asLeft, correctionKey, resultOf, type Sitting, sittingOf, takeSave } from './sittings'

const INTENSIFIED_NUMBER = 901

/** A pupil's progress with the correction of a homework. */
export function correctionOf({ sittings, settings }: State, trackingId: string) {
  const attempts = [...sittings].flatMap(([key, run]) =>
    key.startsWith(`${trackingId} emend `) ? [run] : [],
  )
  const isCorrected = attempts.some(({ finishedAt }) => finishedAt)
  const isPractised = sittings.get(correctionKey(trackingId, 'intensifyEmend'))?.finishedAt !== undefined
  const homework = findHomework(sittings.get(trackingId)?.test.AssessmentIdString)
  const isTwofold = homework?.emendTypeCode === 'ERROR_INTENSIFY_QUESTIONS'
  const isPracticeDue = isCorrected && isTwofold && !isPractised && settings.practice !== 'empty'
  return { attempts, isCorrected, isPracticeDue }
}

/** The wrong answers of a finished homework once more, and the further practice that follows them. */
export const corrections: Family = (app, state) => {
  const api = app.basePath('/api/emend/v1/sec/homework')

  api.get('/type', c => {
    const { sessionUserTrackingId = '' } = c.req.query()
    const { attempts, isPracticeDue } = correctionOf(state, sessionUserTrackingId)
    const last = attempts.at(-1)
    return c.json({
      type: isPracticeDue ? 'INTENSIFYEMEND' : 'EMEND',
      HomeworkAssessmentEmendUserTracking: last
        ? {
            homeworkAssessmentEmendUserTrackingId: Number(sessionUserTrackingId),
            homeworkAssessmentEmendUserTrackingIdString: sessionUserTrackingId,
            homeworkSessionUserTrackingId: Number(sessionUserTrackingId),
            homeworkSessionUserTrackingIdString: sessionUserTrackingId,
            attemptNo: attempts.length,
            statusId: last.statusId === 3 ? 3 : 2,
            emendQuestionCount: resultOf(attempts[0]).sum,
          }
        : null,
    })
  })

  api.get('/launch', c => {
    const { sessionUserTrackingId = '', attemptNo = '1' } = c.req.query()
    const attempt = Number(attemptNo)
    const corrected =
      attempt > 1 ? correctionKey(sessionUserTrackingId, 'emend', attempt - 1) : sessionUserTrackingId
    const before = state.sittings.get(corrected)
    if (!before?.finishedAt) return c.json({ message: 'There is nothing to correct.' }, 404)
    const sitting = sittingOf(state, correctionKey(sessionUserTrackingId, 'emend', attempt), () => ({
      test: { ...before.test, ...wrongQuestions(asLeft(before)), Type: 'emend', AttemptNo: attempt },
      statusId: 1,
    }))
    return answerWith(c, state, asLeft(sitting))
  })

  api.get('/launch/intensifyEmend', c => {
    const { sessionUserTrackingId = '' } = c.req.query()
    const homework = state.sittings.get(sessionUserTrackingId)
    if (!homework?.finishedAt) return c.json({ message: 'There is nothing to correct.' }, 404)
    const sitting = sittingOf(state, correctionKey(sessionUserTrackingId, 'intensifyEmend'), () => {
      const { AssessmentTitle, SubjectId } = homework.test
      const questions = INTENSIFIED_PRACTICE[SubjectId]
      const { QuestionCategorys } = launchDataOf(AssessmentTitle, questions, INTENSIFIED_NUMBER)
      const test: LaunchData = { ...homework.test, QuestionCategorys, Type: 'intensifyEmend', AttemptNo: 1 }
      return { test, statusId: 1 }
    })
    const data = asLeft(sitting)
    if (state.settings.practice === 'empty') data.QuestionCategorys = []
    return answerWith(c, state, data)
  })

  function report(c: Context, sitting?: Sitting) {
    if (!sitting?.finishedAt) return c.json({ message: 'This correction has not been handed in.' }, 404)
    const { sum, correctNum, QuestionCategorys } = resultOf(sitting)
    const { Type } = sitting.test
    return c.json({ Type, sum, correctNum, wrongNum: sum - correctNum, coin: correctNum, QuestionCategorys })
  }

  api.get('/report', c => {
    const { sessionUserTrackingId = '', attemptNo = '1' } = c.req.query()
    return report(c, state.sittings.get(correctionKey(sessionUserTrackingId, 'emend', Number(attemptNo))))
  })
  api.get('/report/intensifyEmend', c => {
    const { sessionUserTrackingId = '' } = c.req.query()
    if (state.settings.practice === 'empty') {
      return c.json({
        Type: 'intensifyEmend',
        sum: 0,
        correctNum: 0,
        wrongNum: 0,
        coin: 0,
        QuestionCategorys: [],
      })
    }
    return report(c, state.sittings.get(correctionKey(sessionUserTrackingId, 'intensifyEmend')))
  })

  api.put('/save', c =>
    takeSave(c, state, ({ SessionUserTrackingIdString, AttemptNo }) =>
      correctionKey(String(SessionUserTrackingIdString), 'emend', Number(AttemptNo)),
    ),
  )
  api.put('/save/intensifyEmend', c =>
    takeSave(c, state, ({ SessionUserTrackingIdString }) =>
      correctionKey(String(SessionUserTrackingIdString), 'intensifyEmend'),
    ),
  )
}
