import { classOf, deadlineOf } from '../homeWork/runs'
import { type Family, pageOf } from '../state'
import { contentOf } from '../templates/builders'
import { assessmentIdOf, HOMEWORK } from '../templates/samples'

const WEEK = 604_800

/** The sample homework as tests to try; `launchId` is its number. */
export const previews: Family = (app, state) => {
  app.get('/api/management-console/v1/sec/preview/getPreviewList', c => {
    const subject = Number(c.req.query('subjectId'))
    const rows = HOMEWORK.flatMap((test, index) => {
      const { title, sections, launch, record, emendTypeCode, refused } = test
      const groups = Object.values(sections).flat()
      const isWhole = !refused && groups.every(group => contentOf(group).questions.length)
      if ((launch?.SubjectId ?? 1) !== subject || !isWhole) return []
      return {
        launchId: index + 1,
        previewTitle: title,
        title,
        questionCount: groups.flatMap(group => contentOf(group).questions).length,
        subjectId: subject,
        sessionId: classOf(c.get('pupil'), test) ?? null,
        createdDate: deadlineOf(state, test) / 1000 - WEEK,
        personality: record?.personality ?? 0,
        requiredEmend: Boolean(emendTypeCode),
        statusId: 1,
        templateType: record?.templateType ?? 2,
        assessmentId: Number(assessmentIdOf(test)),
        assessmentIdString: assessmentIdOf(test),
        isOral: record?.isOral ?? false,
        previewType: record?.homeworkType ?? 'NORMAL',
        emendTypeCode: emendTypeCode ?? null,
        AssessmentType: launch?.AssessmentType ?? 1,
      }
    })
    return c.json(pageOf(c, rows))
  })
}
