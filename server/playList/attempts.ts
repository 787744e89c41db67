import type { LaunchData } from '../../src/templates/player/records'
import type { Pupil } from '../samplePupils'
import type { State } from '../state'
import { finishedAnswers } from '../templates/answers'
import { launchDataOf } from '../templates/samples'
import { attemptKey, resultOf, sittingOf } from '../templates/sittings'
import { courseOf, type SampleModule, textbookOf } from './samples'

const HOUR = 3_600_000

/** Too long for numbers, like those of the homework. */
const FIRST_ASSESSMENT_ID = 1_331_207_466_015_924_224n
const FIRST_TRACKING_ID = 1_405_119_820_337_168_384n

/** All ids of a module; the long ones both as numbers and as texts. */
export function idsOf({ user }: Pupil, module: SampleModule) {
  const assessmentId = String(FIRST_ASSESSMENT_ID + BigInt(module.id))
  const trackingId = String(FIRST_TRACKING_ID + BigInt(user.ubuserId) * 4096n + BigInt(module.id))
  return {
    assessmentId,
    trackingId,
    courseId: courseOf(module).id,
    courseSessionId: 900_000 + courseOf(module).id,
  }
}

export function begin(pupil: Pupil, module: SampleModule): LaunchData {
  const { subjectId, classId } = textbookOf(courseOf(module))
  const { assessmentId, trackingId } = idsOf(pupil, module)
  return {
    ...launchDataOf(module.title, { [module.title]: module.questions }, module.id),
    SubjectId: subjectId,
    SessionId: classId,
    AssessmentId: Number(assessmentId),
    AssessmentIdString: assessmentId,
    SessionUserTrackingId: Number(trackingId),
    SessionUserTrackingIdString: trackingId,
    UserId: pupil.user.ubuserId,
  }
}

/** The pupil's attempts, the oldest first. Only the last may still be open. */
function attemptsOf(state: State, pupil: Pupil, module: SampleModule) {
  const { trackingId } = idsOf(pupil, module)
  const { taken, begun } = module
  const attempts = taken.map((wrong, index) =>
    sittingOf(state, attemptKey(trackingId, index + 1), () => {
      const test = begin(pupil, module)
      const finishedAt = state.startedAt - (20 + 31 * (taken.length - index - 1)) * HOUR
      return { test, statusId: 3, saved: finishedAnswers(test, wrong), finishedAt }
    }),
  )
  const next = () => attemptKey(trackingId, attempts.length + 1)
  if (begun) attempts.push(sittingOf(state, next(), () => ({ test: begin(pupil, module), statusId: 2 })))
  for (;;) {
    const later = state.sittings.get(next())
    if (!later) return attempts
    attempts.push(later)
  }
}

/** The pupil's progress with a module. */
export function standing(state: State, pupil: Pupil, module: SampleModule) {
  const attempts = attemptsOf(state, pupil, module)
  const finished = attempts.filter(({ finishedAt }) => finishedAt)
  const newest = finished.at(-1)
  return {
    attempts,
    finished,
    attemptsLeft: module.allowed < 0 ? null : module.allowed - finished.length,
    percentScore: newest ? resultOf(newest).score : null,
    statusId: attempts.at(-1)?.statusId ?? 1,
  }
}

export const dueDateOf = ({ startedAt }: State, { due }: SampleModule) =>
  due === undefined ? null : Math.floor((startedAt + due * 24 * HOUR) / 1000)
