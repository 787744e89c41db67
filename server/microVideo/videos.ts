import type { Context } from 'hono'
import { errorBookOf } from '../errorBook/book'
import { sampleRun } from '../homeWork/runs'
import { addressOf, type Family } from '../state'
import { contentOf } from '../templates/builders'
import { findHomework } from '../templates/samples'
import { attemptKey, resultOf, type Sitting, scoreInfoOf } from '../templates/sittings'
import { LESSONS, type Lesson } from './lessons'

const FIRST_ID = 40_118
const SUBJECTS = [
  { homeworkSubjectId: 1, title: '英语' },
  { homeworkSubjectId: 2, title: '数学' },
]
const ENGLISH = 1
const KNOWLEDGE = [...new Set(LESSONS.map(({ taxonomy }) => taxonomy))]
const FIRST_KNOWLEDGE = 700

const idOf = (lesson: Lesson) => FIRST_ID + LESSONS.indexOf(lesson)
const withId = (id: unknown) => LESSONS[Number(id) - FIRST_ID]
const subjectOf = (id: unknown) => LESSONS.filter(({ subjectId }) => subjectId === Number(id))

/** Short lessons, what the pupils think of them, and which ones help with wrong answers. */
export const videos: Family = (app, state) => {
  const views = new Map<Lesson, number>()
  /** Who has collected and who has liked a lesson. */
  const collections = marks(LESSONS[0])
  const compliments = marks()

  const rowOf = (c: Context, lesson: Lesson) => ({
    microVideoId: idOf(lesson),
    videoId: `c538856dde${idOf(lesson)}`,
    subjectId: lesson.subjectId,
    title: lesson.title,
    thumbnail: addressOf(
      state,
      c,
      `/cdn/api/zcommon/v1/static/secured/resource?resourceId=lesson-${lesson.picture}`,
    ),
    duration: lesson.duration,
    viewCount: lesson.viewCount + (views.get(lesson) ?? 0),
    collect: collections.of(c).has(lesson),
  })

  /** `wrong`: number and kind of each question that needs explaining. */
  const lessonsFor = (c: Context, subjectId: number, wrong: { number: number; type: number }[]) =>
    subjectOf(subjectId)
      .map(lesson => ({
        ...rowOf(c, lesson),
        questId: wrong.filter(({ type }) => lesson.explains.includes(type)).map(({ number }) => number),
      }))
      .filter(({ questId }) => questId.length)

  const api = app.basePath('/api/app-student/v2/sec')
  for (const path of ['/getHomeworkVideoList', '/getPlaylistVideoList']) {
    api.get(path, c => {
      const { sessionUserTrackingId, attemptNo } = c.req.query()
      const sitting = state.sittings.get(attemptKey(sessionUserTrackingId, attemptNo))
      return c.json(sitting?.finishedAt ? lessonsFor(c, sitting.test.SubjectId, wrongQuestions(sitting)) : [])
    })
  }

  /** A teacher's report brings the lessons along. */
  app.get('/wechat/api/APITeacher/GetTeacherReviewResultCardData', c => {
    const test = findHomework(c.req.query('homeworkAssessmentId'))
    if (!test) return c.json({ message: 'There is no such homework.' }, 404)
    const run = sampleRun(test)
    const MicroVideos = lessonsFor(c, run.test.SubjectId, wrongQuestions(run))
    return c.json({ ...scoreInfoOf(run), MicroVideos })
  })

  app.post('/api/emendbook/v1/sec/getMicroVideo', async c => {
    const questions = await c.req.json<{ questId: number; questionId: number }[]>()
    const asked = errorBookOf(state, c).questions.find(({ group }) =>
      contentOf(group).questions.some(({ QuestionId }) => QuestionId === questions[0]?.questionId),
    )
    return c.json(
      lessonsFor(
        c,
        asked?.subjectId ?? ENGLISH,
        questions.map(({ questId: number }) => ({ number, type: 1 })),
      ),
    )
  })

  app.get('/api/cms-infra/v1/sec/users/subjects', c => c.json(SUBJECTS))

  const micro = app.basePath('/api/microvideo/v1/sec')

  micro.get('/taxonomys', c => {
    const own = new Set(subjectOf(c.req.query('subjectId')).map(({ taxonomy }) => taxonomy))
    const points = KNOWLEDGE.map((title, index) => ({ taxonomyItemId: FIRST_KNOWLEDGE + index, title }))
    return c.json(points.filter(({ title }) => own.has(title)))
  })

  micro.get('/videosOpting', c => {
    const { subjectId, taxonomyId, searchText = '', collectFlag, pageNo, pageSize } = c.req.query()
    const point = KNOWLEDGE[Number(taxonomyId) - FIRST_KNOWLEDGE]
    const found = subjectOf(subjectId)
      .filter(({ taxonomy }) => !point || taxonomy === point)
      .filter(({ title, taxonomy }) => (title + taxonomy).includes(searchText.trim()))
      .filter(lesson => collectFlag !== '1' || collections.of(c).has(lesson))
    const first = (Number(pageNo) - 1) * Number(pageSize)
    const rows = found.slice(first, first + Number(pageSize)).map(lesson => rowOf(c, lesson))
    return c.json({ total: found.length, rows })
  })

  micro.get('/videos/recommend', c => {
    const { subjectId, limit } = c.req.query()
    const liked = subjectOf(subjectId).sort((one, other) => other.viewCount - one.viewCount)
    return c.json(liked.slice(0, Number(limit)).map(lesson => rowOf(c, lesson)))
  })

  micro.get('/videos/recommend/:id/:subjectId', c => {
    const lesson = withId(c.req.param('id'))
    if (!lesson) return c.json({ message: 'This lesson was deleted.' }, 404)
    const near = LESSONS.filter(other => other !== lesson && other.taxonomy === lesson.taxonomy)
    return c.json(near.map(other => rowOf(c, other)))
  })

  micro.get('/videos/getCollectionList', c => c.json([...collections.of(c)].map(idOf)))

  for (const [path, marked, idName] of [
    ['/videos/collection', collections, 'videoId'],
    ['/videos/compliment', compliments, 'microVideoId'],
  ] as const) {
    micro.post(path, async c => {
      const body = await c.req.json<Record<string, number>>()
      marked.of(c).add(withId(body[idName]))
      return c.json({})
    })
    micro.delete(`${path}/:id`, c => {
      marked.of(c).delete(withId(c.req.param('id')))
      return c.json({})
    })
  }

  micro.post('/videos/comment', async c => {
    const { microVideoId } = await c.req.json<{ microVideoId: number }>()
    return withId(microVideoId) ? c.json({}) : c.json({ message: 'This lesson was deleted.' }, 404)
  })

  micro.get('/videos/play/:id', c => {
    const lesson = withId(c.req.param('id'))
    views.set(lesson, (views.get(lesson) ?? 0) + 1)
    return c.json({})
  })

  micro.get('/videos/:id', c => {
    const lesson = withId(c.req.param('id'))
    if (!lesson) return c.json({ message: 'This lesson was deleted.' }, 404)
    const { title, collect } = rowOf(c, lesson)
    const others = Math.floor(lesson.viewCount / 12)
    return c.json({
      title,
      collect,
      complimentCount: others + compliments.count(lesson),
      isCompliment: compliments.of(c).has(lesson),
    })
  })
}

/** What each pupil has marked; `first` is marked from the beginning. */
function marks(...first: Lesson[]) {
  const all = new Map<string, Set<Lesson>>()
  return {
    of(c: Context) {
      const username = c.get('pupil')?.user.username
      const own = all.get(username) ?? new Set(first)
      all.set(username, own)
      return own
    },
    count: (lesson: Lesson) => [...all.values()].filter(own => own.has(lesson)).length,
  }
}
function wrongQuestions(sitting: Sitting) {
  const groups = resultOf(sitting).QuestionCategorys.flatMap(({ QuestionGroups }) => QuestionGroups)
  return groups
    .flatMap(({ GroupType: type, Questions }) =>
      Questions.map(({ CorrectResponse }) => ({ type, CorrectResponse })),
    )
    .map((question, index) => ({ ...question, number: index + 1 }))
    .filter(({ CorrectResponse }) => CorrectResponse !== 1)
}
