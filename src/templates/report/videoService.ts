import type { LaunchItem } from '@/common-components/homework/launchItem'
import type { MicroVideo } from '@/common-components/microVideo/microVideos'
import { root } from '@/core/appState'
import { urlOf } from '@/core/config'
import { http } from '@/core/http'

/** A short lesson on what the pupil got wrong. */
export interface VideoRow extends MicroVideo {
  subjectId: number
  /** The wrong questions that it explains. */
  questId: number[]
}

/** Reports that were opened without a pupil belong to the one who is signed in. */
const userIdOf = ({ userId }: LaunchItem) => userId || root.user?.ubuserId

export const videoService = {
  getHomeworkVideoList: (item: LaunchItem) =>
    http.list<VideoRow>(
      urlOf('appStudentBasePath', '/sec/getHomeworkVideoList', [
        ['userId', userIdOf(item)],
        ['isReview', item.isReview],
        ['sessionId', item.sessionId],
        ['homeworkAssessmentId', item.assessmentId],
        ['sessionUserTrackingId', item.sessionUserTrackingId],
        ['subjectId', item.subjectId],
      ]),
    ),

  getPlaylistVideoList: (item: LaunchItem) =>
    http.list<VideoRow>(
      urlOf('appStudentBasePath', '/sec/getPlaylistVideoList', [
        ['userId', userIdOf(item)],
        ['isReview', item.isReview],
        ['moduleId', item.moduleId],
        ['attemptNo', item.attemptNo],
        ['assessmentId', item.assessmentId],
        ['sessionId', item.courseSessionId],
        ['sessionUserTrackingId', item.sessionUserTrackingId],
        ['courseId', item.courseId],
        ['isPreview', 0],
      ]),
    ),

  getErrorBookVideoList: ({ QuestionId }: LaunchItem) =>
    http.post<VideoRow[]>(urlOf('qdPath', '/api/emendbook/v1/sec/getMicroVideo'), QuestionId),
}
