import { urlOf } from '@/core/config'
import { http } from '@/core/http'

type Id = number | string

/** A course of a workbook, in the class that works with it. */
export interface ClassCourse {
  courseId: Id
  sessionId: Id
}

/** How a class did in a course. */
export interface ClassScores {
  courseTitle: string
  completedCount: number
  /** The course ends with an achievement. */
  bindAchievement: boolean
  achievementCount: number
  /** Per cent of the class. */
  achievementPercent: number
  classCompletePercent: number
  /** Pupils by their average score: none yet, below 60, below 80, from 80 on. */
  unCompleted: number
  statusLow: number
  statusMiddle: number
  statusHigh: number
  classCurriculumScoreStudentDetail: { userName: string; completed: boolean; achievement: boolean }[]
  /** A message about an activity belongs to the course; `appLink` is its id. */
  viewDetail: boolean
  appLink: string | null
}

export const classWorkbookScoresService = {
  getClassScores: ({ courseId, sessionId }: ClassCourse) =>
    http.get<ClassScores | null>(urlOf('qdPath', '/api/app-student/v2/classScore', { courseId, sessionId }), {
      leftOut: {
        completedCount: 0,
        achievementCount: 0,
        achievementPercent: 0,
        classCompletePercent: 0,
      },
    }),

  /** Whether a course shows how the class did. */
  getCourseType: (courseId: Id) =>
    http.get<{ viewAchievement: boolean }>(
      urlOf('qdPath', '/api/app-student/v2/sec/courseDetail', { courseId }),
    ),

  /** Whether the pupil's class works with a course. */
  personHasCourse: (courseId: Id) =>
    http.get<boolean>(urlOf('qdPath', '/api/app-student/v2/sec/openClassCurriculum', { courseId })),
}
