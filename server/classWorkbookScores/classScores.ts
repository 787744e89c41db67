import { COURSES, textbookOf } from '../playList/samples'
import { membersOf } from '../samplePupils'
import type { Family } from '../state'

interface SampleClass {
  /** The course ends with an achievement for those who do well. */
  bindAchievement: boolean
  /** The message about an activity that goes with the course. */
  appLink?: string
}

/** By the id of the class. */
const CLASSES: Record<string, SampleClass> = {
  860142: { bindAchievement: true, appLink: '50291' },
  860177: { bindAchievement: false },
  860205: { bindAchievement: true },
}

const percent = (part: number, whole: number) => Math.round((100 * part) / whole)

/** How a class did in a course of its workbook. */
export const classScores: Family = (app, state) => {
  const api = app.basePath('/api/app-student/v2')

  api.get('/classScore', c => {
    const { courseId, sessionId = '' } = c.req.query()
    const found = CLASSES[sessionId]
    const course = COURSES.find(({ id }) => id === Number(courseId))
    if (!found || !course) return c.json({ message: 'There is no such class or course.' }, 404)
    const { bindAchievement, appLink } = found
    // About one pupil in seven has not finished.
    const pupils = membersOf(state.pupils, Number(sessionId)).map(({ fullName }, index) => ({
      userName: fullName,
      score: (index + course.id) % 7 === 3 ? null : 45 + ((index * 31 + course.id * 17) % 56),
    }))
    const scores = pupils.flatMap(({ score }) => score ?? [])
    const between = (low: number, high: number) => scores.filter(score => score >= low && score < high).length
    return c.json({
      courseTitle: course.title,
      bindAchievement,
      completedCount: scores.length,
      classCompletePercent: percent(scores.length, pupils.length),
      achievementCount: between(80, 101),
      achievementPercent: percent(between(80, 101), pupils.length),
      unCompleted: pupils.length - scores.length,
      statusLow: between(0, 60),
      statusMiddle: between(60, 80),
      statusHigh: between(80, 101),
      classCurriculumScoreStudentDetail: pupils.map(({ userName, score }) => ({
        userName,
        completed: score !== null,
        achievement: (score ?? 0) >= 80,
      })),
      viewDetail: Boolean(appLink),
      appLink: appLink ?? null,
    })
  })

  api.get('/sec/openClassCurriculum', c => {
    const course = COURSES.find(({ id }) => id === Number(c.req.query('courseId')))
    const classes = c.get('pupil').user.classList.map(({ globalSessionId }) => globalSessionId)
    return c.json(course !== undefined && classes.includes(textbookOf(course).classId))
  })
}
