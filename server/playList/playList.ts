/*
 * Answers the student routes for workbooks: classes, subjects and textbooks first, then
 * curriculums, courses and modules, and at last the attempts themselves. The sample tree is only
 * read; what a pupil does is kept in `state.sittings` and in two collections of this closure.
 * `attemptsOf` joins the finished attempts of the samples with those opened since, and `standing`
 * derives status, score and attempts left from them, so lists and launches agree. Modules are
 * found by a tracking id computed from pupil and module, so that id has to come out the same on
 * every request.
 */
import type { Context } from 'hono'
import type { LaunchData } from '../../src/templates/player/records'
import type { Pupil } from '../samplePupils'
import { addressOf, type Family } from '../state'
import { finishedAnswers } from '../templates/answers'
import { contentOf } from '../templates/builders'
import { launchDataOf } from '../templates/samples'
import {
  answerWith,
  asLeft,
  attemptKey,
  resultOf,
  type Sitting,
  scoreInfoOf,
  sittingOf,
} from '../templates/sittings'
import { type SampleCourse, type SampleModule, TEXTBOOKS } from './samples'

/**
 * Flattened once at load. The objects stay shared with TEXTBOOKS, which the lookups by `includes`
 * below depend on; a copy would not be found.
 */
const WORKBOOKS = TEXTBOOKS.flatMap(({ workbooks }) => workbooks)
const COURSES = WORKBOOKS.flatMap(({ courses }) => courses)
const modulesOf = ({ sections }: SampleCourse) => sections.flatMap(({ modules }) => modules)
const MODULES = COURSES.flatMap(modulesOf)

const SUBJECTS: Record<number, string> = { 1: '英语', 2: '数学', 3: '语文' }
const CHINESE = 3

const textbookOf = (course: SampleCourse) =>
  TEXTBOOKS.find(({ workbooks }) => workbooks.some(({ courses }) => courses.includes(course)))
const courseOf = (module: SampleModule) =>
  COURSES.find(course => modulesOf(course).includes(module)) as SampleCourse

/** Too long for numbers, like those of the homework. */
const FIRST_ASSESSMENT_ID = 1_331_207_466_015_924_224n
const FIRST_TRACKING_ID = 1_405_119_820_337_168_384n

const assessmentIdOf = ({ id }: SampleModule) => String(FIRST_ASSESSMENT_ID + BigInt(id))
/**
 * Different pupils are at least 4,096 apart and the module ids span less than that, so no two
 * pairs of pupil and module share an id. With ubuserId 1 and module 61,001 the first id grows by
 * 4,096 + 61,001 = 65,097.
 */
const trackingIdOf = ({ user }: Pupil, { id }: SampleModule) =>
  String(FIRST_TRACKING_ID + BigInt(user.ubuserId) * 4096n + BigInt(id))

const HOUR = 3_600_000
/** The platform writes its times eight hours early. */
const writtenTime = (time: number) => `/Date(${time - 8 * HOUR})/`

/**
 * Rounds to one decimal: 70, 75 and 75 give 733.3, rounded to 733, hence 73.3. Without scores the
 * result is null instead of a division by zero.
 */
const mean = (scores: number[]) =>
  scores.length ? Math.round((10 * scores.reduce((sum, score) => sum + score, 0)) / scores.length) / 10 : null

/** Somewhere between 70 and 95, always the same for a module. */
const classAverage = ({ id }: SampleModule) => 70 + ((id * 37) % 250) / 10

/** The workbooks of each class: what there is, how far the pupil is, and the tests themselves. */
export const playList: Family = (app, state) => {
  const api = app.basePath('/api/app-student/v2/sec')
  /** By user name. */
  const choices = new Map<string, Record<string, number>>()
  const visited = new Set<string>()
  // The template string gives the same key for the numeric id of a list and the text of a query.
  const visitKey = (c: Context, curriculumId: unknown) => `${c.get('pupil').user.username} ${curriculumId}`

  function begin(pupil: Pupil, module: SampleModule): LaunchData {
    const book = textbookOf(courseOf(module))
    const [assessmentId, trackingId] = [assessmentIdOf(module), trackingIdOf(pupil, module)]
    return {
      ...launchDataOf(module.title, { [module.title]: module.questions }, module.id),
      SubjectId: book?.subjectId ?? 1,
      SessionId: book?.classId,
      AssessmentId: Number(assessmentId),
      AssessmentIdString: assessmentId,
      SessionUserTrackingId: Number(trackingId),
      SessionUserTrackingIdString: trackingId,
      UserId: pupil.user.ubuserId,
    }
  }

  /** The pupil's attempts, the oldest first. Only the last may still be open. */
  function attemptsOf(pupil: Pupil, module: SampleModule) {
    const trackingId = trackingIdOf(pupil, module)
    const attempts = module.taken.map((wrong, index) =>
      sittingOf(state, attemptKey(trackingId, index + 1), () => {
        const test = begin(pupil, module)
        // The last sample attempt ended 20 hours before the start, and each earlier one 31 hours
        // sooner: of two, the first ended 51 hours before it.
        const finishedAt = state.startedAt - (20 + 31 * (module.taken.length - index - 1)) * HOUR
        return { test, statusId: 3, saved: finishedAnswers(test, wrong), finishedAt }
      }),
    )
    // The opened attempt takes the number after the finished ones and is created without a
    // finishedAt.
    if (module.begun) {
      const key = attemptKey(trackingId, attempts.length + 1)
      attempts.push(sittingOf(state, key, () => ({ test: begin(pupil, module), statusId: 2 })))
    }
    // Collects what was launched later. Each push raises the number looked for, and the first
    // number without a sitting ends the loop, so attempts must be stored without gaps.
    for (;;) {
      const next = state.sittings.get(attemptKey(trackingId, attempts.length + 1))
      if (!next) return attempts
      attempts.push(next)
    }
  }

  function standing(pupil: Pupil, module: SampleModule) {
    const attempts = attemptsOf(pupil, module)
    const finished = attempts.filter(({ finishedAt }) => finishedAt)
    // The score is that of the newest finished attempt, not of the best, and an open one leaves it
    // alone. With three allowed and two finished, one is left; a negative `allowed` gives null,
    // for no limit. Status 1 means that there is no attempt yet.
    const newest = finished.at(-1)
    return {
      attempts,
      completeAttempts: finished.length,
      attemptsLeft: module.allowed < 0 ? null : module.allowed - finished.length,
      percentScore: newest ? resultOf(newest).score : null,
      statusId: attempts.at(-1)?.statusId ?? 1,
    }
  }

  // In whole seconds, whereas startedAt is in milliseconds. The check is against undefined, so 0
  // days still gives a date; -1 gives one 86,400 seconds before the start.
  const dueDate = ({ due }: SampleModule) =>
    due === undefined ? null : Math.floor((state.startedAt + due * 24 * HOUR) / 1000)

  api.get('/getClassWithSubject', c =>
    c.json(
      c.get('pupil').user.classList.map(({ globalSessionId, grade, className }) => {
        // The set keeps each subject once: class 860142 has two English books and one of
        // mathematics, which gives 1 and 2, and then 3.
        const taught = new Set(
          TEXTBOOKS.filter(({ classId }) => classId === globalSessionId).map(({ subjectId }) => subjectId),
        )
        // Where mathematics is taught, Chinese is too; it has no workbooks.
        if (taught.has(2)) taught.add(CHINESE)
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
    // Query values are text and have to become numbers. A missing one becomes NaN, which equals
    // nothing, so the list stays empty.
    const { globalSessionId, subjectId } = c.req.query()
    return c.json(
      TEXTBOOKS.filter(
        book => book.classId === Number(globalSessionId) && book.subjectId === Number(subjectId),
      ).map(({ id, title }) => ({ textbookId: id, textbookTitle: title })),
    )
  })

  api.get('/getDefaultOption', c =>
    c.json(
      choices.get(c.get('pupil').user.username) ?? {
        globalSessionId: null,
        subjectId: null,
        textbookId: null,
      },
    ),
  )

  api.get('/setDefaultOption', c => {
    // Every parameter is taken over as a number, and the new record replaces the old one whole.
    const choice = Object.entries(c.req.query()).map(([name, value]) => [name, Number(value)])
    choices.set(c.get('pupil').user.username, Object.fromEntries(choice))
    return c.json({})
  })

  api.get('/getCurriculums', c => {
    const { textbookId, sessionId } = c.req.query()
    const book = TEXTBOOKS.find(
      ({ id, classId }) => id === Number(textbookId) && classId === Number(sessionId),
    )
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
    // One visit clears the mark for the workbook and all its courses, for this pupil only.
    visited.add(visitKey(c, c.req.query('curriculumId')))
    return c.json({})
  })

  api.get('/getCourses', c => {
    const curriculumId = Number(c.req.query('curriculumId'))
    const workbook = WORKBOOKS.find(({ id }) => id === curriculumId)
    return c.json(
      (workbook?.courses ?? []).map(course => {
        const modules = modulesOf(course)
        // A module counts as complete with its first finished attempt, even if more are allowed.
        // In the average, `?? []` drops modules without a score but keeps a 0: null, 50 and 0 give
        // 25.
        const standings = modules.map(module => standing(c.get('pupil'), module))
        return {
          courseId: course.id,
          courseTitle: course.title,
          completeCount: standings.filter(({ completeAttempts }) => completeAttempts).length,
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
      module => standing(c.get('pupil'), module).completeAttempts,
    ).length
    // With four modules finished the six entries get 0, 1, 2, 3, 4 and 0; with none finished they
    // are all null.
    return c.json(
      [1, 2, 3, 4, 5, 6].map(knowledgeSystemId => ({
        knowledgeSystemId,
        statusId: finished ? (knowledgeSystemId + finished) % 5 : null,
      })),
    )
  })

  api.get('/getSectionAndModuleOfOneCourse', c =>
    c.json(
      (courseAsked(c)?.sections ?? []).map(({ id: sectionId, name, modules }) => ({
        sectionName: name,
        modules: modules.map(module => {
          // `attempts` is taken out because it holds whole tests and answers; the rest of the
          // standing goes out as it is.
          const { attempts: _, ...reached } = standing(c.get('pupil'), module)
          // The numeric forms sent below are rounded, and modules with neighbouring ids can end up
          // with the same number. Only the strings tell them apart.
          const [assessmentId, trackingId] = [assessmentIdOf(module), trackingIdOf(c.get('pupil'), module)]
          return {
            moduleId: module.id,
            moduleTitle: module.title,
            sectionId,
            assessmentId: Number(assessmentId),
            assessmentIdString: assessmentId,
            sessionUserTrackingId: Number(trackingId),
            sessionUserTrackingIdString: trackingId,
            courseSessionId: courseSessionOf(module),
            assessmentQuestions: module.questions.flatMap(group => contentOf(group).questions).length,
            personal: module.personal ? 1 : 0,
            templateType: module.templateType,
            allowedAttempts: module.allowed,
            classAvgScore: classAverage(module),
            dueDate: dueDate(module),
            ...reached,
          }
        }),
      })),
    ),
  )

  // The handler above may use this constant because it runs on a request, after the constant has
  // been set. Course 61,010 gives 961,010.
  const courseSessionOf = (module: SampleModule) => 900_000 + courseOf(module).id

  // An unknown course also gives true, because !undefined is true.
  app.get('/api/app-student/v2/sec/courseDetail', c => c.json({ viewAchievement: !courseAsked(c)?.isNew }))

  /** Whose tracking record is asked for; only its exact text finds it. */
  const moduleAsked = (c: Context) => {
    const { sessionUserTrackingId } = c.req.query()
    return MODULES.find(module => trackingIdOf(c.get('pupil'), module) === sessionUserTrackingId)
  }
  const notFound = (c: Context) => c.json({ message: 'There is no such module.' }, 404)

  app.get('/api/course/v1/sec/getModuleAndTrackingDetail', c => {
    const module = moduleAsked(c)
    return module ? c.json([{ dueDate: dueDate(module) }]) : notFound(c)
  })

  api.get('/getAssessmentDetails', c => {
    const module = moduleAsked(c)
    if (!module || c.req.query('assessmentId') !== assessmentIdOf(module)) return notFound(c)
    const finished = attemptsOf(c.get('pupil'), module).filter(({ finishedAt }) => finishedAt)
    return c.json(
      finished
        .map((attempt, index) => ({
          AttemptNo: index + 1,
          PerscentScore: resultOf(attempt).score,
          CompleteTime: writtenTime(attempt.finishedAt ?? 0),
          CourseId: courseOf(module).id,
          ModuleId: module.id,
          AssessmentId: Number(assessmentIdOf(module)),
          AssessmentIdString: assessmentIdOf(module),
          CourseSessionId: courseSessionOf(module),
        }))
        .toReversed(),
    )
  })

  api.get('/launchTheAssessmentPlaylist', c => {
    const pupil = c.get('pupil')
    const module = moduleAsked(c)
    if (!module) return notFound(c)
    const { attempts, completeAttempts, attemptsLeft } = standing(pupil, module)
    const attempt = Number(c.req.query('attemptNo'))
    // Finds finished attempts as well as an open one, so launching a known number again gives back
    // what is there. A number of 0 or NaN finds nothing and is refused below.
    const open: Sitting | undefined = attempts[attempt - 1]
    if (open) return answerWith(c, state, asLeft(open))
    // While an attempt is open the next number is refused, because completeAttempts has not grown.
    // This keeps the unbroken order that attemptsOf counts on. An attemptsLeft of null passes.
    if (attempt !== completeAttempts + 1 || attemptsLeft === 0) {
      return c.json({ message: `This module has no attempt ${attempt}.` }, 403)
    }
    const key = attemptKey(trackingIdOf(pupil, module), attempt)
    return answerWith(
      c,
      state,
      asLeft(sittingOf(state, key, () => ({ test: begin(pupil, module), statusId: 2 }))),
    )
  })

  function attemptAsked(c: Context) {
    const module = moduleAsked(c)
    return module && attemptsOf(c.get('pupil'), module)[Number(c.req.query('attemptNo')) - 1]
  }

  api.get('/launchThePlaylistReview', c => {
    const attempt = attemptAsked(c)
    return attempt ? answerWith(c, state, asLeft(attempt, true)) : notFound(c)
  })

  api.get('/getPlaylistScoreInfo', c => {
    const attempt = attemptAsked(c)
    // An attempt that is still open is turned away here, though the review above accepts it.
    return attempt?.finishedAt ? c.json(scoreInfoOf(attempt)) : notFound(c)
  })
}
