import { urlOf } from '@/core/config'
import { http } from '@/core/http'
import type { EmendTracking, LaunchItem } from './launchItem'

/** Where the pupil stands with the correction of a homework. */
export interface CorrectionType {
  type: 'EMEND' | 'INTENSIFYEMEND'
  /** Null before the first attempt. */
  HomeworkAssessmentEmendUserTracking: EmendTracking | null
  isContinueEmend?: boolean
}

function scoreAddress(item: LaunchItem) {
  if (item.channel === 'errorBook') {
    return urlOf('qdPath', '/api/emendbook/v1/sec/getEmendbookScoreInfo', { practiceId: item.PracticeId })
  }
  if (item.channel === 'playlist' || item.channel === 'wechat_playlist') {
    return urlOf('appStudentBasePath', '/sec/getPlaylistScoreInfo', [
      ['courseId', item.courseId],
      ['moduleId', item.moduleId],
      ['attemptNo', item.attemptNo],
      ['userId', item.userId],
      ['isReview', item.isReview],
      ['assessmentId', item.assessmentId],
      ['isPreview', item.isPreview],
      ['sessionId', item.courseSessionId],
      ['sessionUserTrackingId', item.userTrackingId ?? item.sessionUserTrackingId],
    ])
  }
  return urlOf('appStudentBasePath', '/sec/getHomeworkScoreInfo', [
    ['sessionId', item.sessionId],
    ['homeworkAssessmentId', item.assessmentId],
    ['userId', item.userId],
    ['isReview', item.isReview],
    ['sessionUserTrackingId', item.sessionUserTrackingId],
  ])
}

const ofHomework = (item: LaunchItem) => ({
  sessionUserTrackingId: item.sessionUserTrackingId,
  homeworkAssessmentId: item.assessmentId,
  sessionId: item.sessionId,
  subjectId: item.subjectId,
})

/** What can be read after a test: scores, and how its correction went. */
export const testResultService = {
  resultService: <T>(item: LaunchItem) => http.get<T>(scoreAddress(item)),

  getCorrectionType: ({ sessionUserTrackingId, subjectId }: LaunchItem) =>
    http.get<CorrectionType>(
      urlOf('emendBasePath', '/sec/homework/type', { sessionUserTrackingId, subjectId }),
    ),

  getEmendReportData: <T>(item: LaunchItem) =>
    http.get<T>(
      urlOf('emendBasePath', '/sec/homework/report', {
        ...ofHomework(item),
        attemptNo: item.attemptNo ?? item.HomeworkAssessmentEmendUserTracking?.attemptNo ?? 1,
      }),
    ),

  getIntensifyEmendReportData: <T>(item: LaunchItem) =>
    http.get<T>(urlOf('emendBasePath', '/sec/homework/report/intensifyEmend', ofHomework(item))),
}
