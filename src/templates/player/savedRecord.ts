import type { LaunchItem } from '@/common-components/homework/launchItem'
import { root } from '@/core/appState'

/** In a practice or a preview nothing is saved because the pupil moves on or leaves. */
export const isSavedOnTheWay = ({ channel }: LaunchItem) =>
  channel !== 'errorBook' && channel !== 'manageCheckPreview'

/** A start without the pupil's record knows whose device it is all the same. */
const pupilId = () => root.user?.ubuserId ?? localStorage.getItem('userid')

/** Names the pupil's answers to a test, wherever it is opened from. */
export const recordOf = (item: LaunchItem) =>
  [
    pupilId(),
    item.channel,
    item.assessmentId,
    item.sessionId ?? item.courseSessionId,
    item.suitId ?? item.PracticeId,
    item.correctionType === 'INTENSIFYEMEND',
    item.HomeworkAssessmentEmendUserTracking?.attemptNo ?? item.attemptNo ?? 1,
  ].join()
