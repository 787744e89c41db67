/*
 * Serves the chain of lists from a class down to its modules, where each answer supplies an id
 * that the next request needs. The sample tree gives the content, while `standing` and `idsOf` add
 * what belongs to the pupil. Chosen options and visited workbooks are held in this closure, so
 * each call of `workbooks` starts without them. The section list, the single module and the
 * breadcrumb share their lookups and so find the same course and module.
 */
import type { Context } from 'hono'
import { addressOf, type Family } from '../state'
import { contentOf } from '../templates/builders'
import { dueDateOf, idsOf, standing } from './attempts'
import { COURSES, modulesOf, type SampleModule, TEXTBOOKS, textbookOf, WORKBOOKS } from './samples'

const SUBJECTS: Record<number, string> = { 1: '英语', 2: '数学', 3: '语文' }
const [MATHS, CHINESE] = [2, 3]

/** The platform does not round it. */
const mean = (scores: number[]) =>
  scores.length ? scores.reduce((sum, score) => sum + score, 0) / scores.length : null

/** Somewhere between 70 and 95, always the same for a module: a sum over 42 pupils. */
const classAverage = ({ id }: SampleModule) => 70 + ((id * 37) % 1050) / 42

/** The lists that lead from a class to the tests of its workbooks. */
export const workbooks: Family = (app, state) => {
  const api = app.basePath('/api/app-student/v2/sec')
  /** By user name. */
  const choices = new Map<string, Record<string, number>>()
  const visited = new Set<string>()
  // setCourseAsOld passes the id as text and the lists pass it as a number; both have to end in
  // the same key.
  const visitKey = (c: Context, curriculumId: unknown) => `${c.get('pupil').user.username} ${curriculumId}`

  api.get('/getClassWithSubject', c =>
    c.json(
      c.get('pupil').user.classList.map(({ globalSessionId, grade, className }) => {
        // Books 3101 and 3102 share subject 1, which the set lists once. It keeps the order of
        // insertion, so Chinese comes last.
        const taught = new Set(
          TEXTBOOKS.filter(({ classId }) => classId === globalSessionId).map(({ subjectId }) => subjectId),
        )
        // Where mathematics is taught, Chinese is too; it has no workbooks.
        if (taught.has(MATHS)) taught.add(CHINESE)
        return {
          globalSessionId,
          className: `${grade}级${className}`,
          subjectList: [...taught].map(subjectId => ({ subjectId, subjectTitle: SUBJECTS[subjectId] })),
        }
      }),
    ),
  )

  api.post('/getHomeworkSubjectsByRoleAndSessionIds', c =>
    c.json(Object.entries(SUBJECTS).map(([id, title]) => ({ homeworkSubjectId: Number(id), title }))),
  )

  api.get('/getTextbooks', c => {
    // A parameter left out turns into NaN and matches no book, so the answer is an empty list and
    // not an error.
    const { globalSessionId, subjectId } = c.req.query()
    return c.json(
      TEXTBOOKS.filter(
        book => book.classId === Number(globalSessionId) && book.subjectId === Number(subjectId),
      ).map(({ id, title }) => ({ textbookId: id, textbookTitle: title })),
    )
  })

  // Until the pupil has stored a choice the answer is null.
  api.get('/getDefaultOption', c => c.json(choices.get(c.get('pupil').user.username) ?? null))

  api.get('/setDefaultOption', c => {
    // Text that is no number becomes NaN, which JSON writes as null.
    const choice = Object.entries(c.req.query()).map(([name, value]) => [name, Number(value)])
    choices.set(c.get('pupil').user.username, Object.fromEntries(choice))
    return c.json({})
  })

  api.get('/getCurriculums', c => {
    const { textbookId, sessionId } = c.req.query()
    // A textbook asked for under the wrong class counts as not found.
    const book = TEXTBOOKS.find(
      ({ id, classId }) => id === Number(textbookId) && classId === Number(sessionId),
    )
    // The rows are not sorted: book 3101 gives the displayOrder 2, 1, 4, 3.
    return c.json(
      (book?.workbooks ?? []).map(({ id, title, order, picture, courses }) => ({
        curriculumId: id,
        title,
        displayOrder: order,
        imgPath: picture
          ? addressOf(state, c, `/cdn/api/zcommon/v1/static/secured/resource?resourceId=${picture}`)
          : null,
        hasNewCourse: courses.some(({ isNew }) => isNew) && !visited.has(visitKey(c, id)),
      })),
    )
  })

  api.get('/setCourseAsOld', c => {
    visited.add(visitKey(c, c.req.query('curriculumId')))
    return c.json({})
  })

  api.get('/getCourses', c => {
    const curriculumId = Number(c.req.query('curriculumId'))
    const workbook = WORKBOOKS.find(({ id }) => id === curriculumId)
    return c.json(
      (workbook?.courses ?? []).map(course => {
        const modules = modulesOf(course)
        // At the start Unit 5 has finished attempts in four of its nine modules, and only modules
        // with a score enter the pupil's average. The class average needs no attempts: for module
        // 61,001, 61,001 × 37 leaves 587 when divided by 1,050, and 70 + 587 / 42 is about 83.98.
        const standings = modules.map(module => standing(state, c.get('pupil'), module))
        return {
          courseId: course.id,
          courseTitle: course.title,
          completeCount: standings.filter(({ finished }) => finished.length).length,
          totalCount: modules.length,
          averagePercentScore: mean(standings.flatMap(({ percentScore }) => percentScore ?? [])),
          classAvgScore: course.isNew ? null : mean(modules.map(classAverage)),
          isNewCourse: course.isNew && !visited.has(visitKey(c, curriculumId)),
        }
      }),
    )
  })

  const courseAsked = (c: Context) => COURSES.find(({ id }) => id === Number(c.req.query('courseId')))

  api.get('/getCourseSummary', c => {
    const course = courseAsked(c)
    if (!course || textbookOf(course)?.subjectId !== 1) return c.json([])
    const finished = modulesOf(course).filter(
      module => standing(state, c.get('pupil'), module).finished.length,
    ).length
    // The remainder keeps the status between 0 and 4: two finished modules give 3, 4, 0, 1, 2, 3.
    // With none finished each entry has null.
    return c.json(
      [1, 2, 3, 4, 5, 6].map(knowledgeSystemId => ({
        knowledgeSystemId,
        statusId: finished ? (knowledgeSystemId + finished) % 5 : null,
      })),
    )
  })

  const sectionsAsked = (c: Context) =>
    (courseAsked(c)?.sections ?? []).map(({ id: sectionId, name, modules }) => ({
      sectionName: name,
      modules: modules.map(module => {
        const { assessmentId, trackingId, courseSessionId } = idsOf(c.get('pupil'), module)
        const reached = standing(state, c.get('pupil'), module)
        // The fields of the standing are picked one by one, so the attempts themselves, with their
        // tests, stay out of the answer.
        return {
          moduleId: module.id,
          moduleTitle: module.title,
          sectionId,
          assessmentId: Number(assessmentId),
          assessmentIdString: assessmentId,
          sessionUserTrackingId: Number(trackingId),
          sessionUserTrackingIdString: trackingId,
          courseSessionId,
          assessmentQuestions: module.questions.flatMap(group => contentOf(group).questions).length,
          personal: module.personal ? 1 : 0,
          templateType: module.templateType,
          allowedAttempts: module.allowed,
          classAvgScore: classAverage(module),
          dueDate: dueDateOf(state, module),
          statusId: reached.statusId,
          percentScore: reached.percentScore,
          attemptsLeft: reached.attemptsLeft,
          completeAttempts: reached.finished.length,
        }
      }),
    }))

  // Searches only inside the course of the query, so courseId is needed beside moduleId; without
  // it nothing is found.
  const moduleAsked = (c: Context) =>
    sectionsAsked(c)
      .flatMap(({ modules }) => modules)
      .find(({ moduleId }) => moduleId === Number(c.req.query('moduleId')))

  api.get('/getSectionAndModuleOfOneCourse', c => c.json(sectionsAsked(c)))

  api.get('/getSpecificModuleWithSession', c => c.json(moduleAsked(c) ?? null))

  api.get('/getBreadcrumbOfOneCourse', c => {
    const workbook = WORKBOOKS.find(({ id }) => id === Number(c.req.query('curriculumId')))
    // Titles that were not found are undefined, and JSON leaves those keys out.
    return c.json({
      curriculumTitle: workbook?.title,
      courseTitle: courseAsked(c)?.title,
      moduleTitle: moduleAsked(c)?.moduleTitle,
    })
  })

  // An unknown course counts as not new and so gives true.
  api.get('/courseDetail', c => c.json({ viewAchievement: !courseAsked(c)?.isNew }))
}
