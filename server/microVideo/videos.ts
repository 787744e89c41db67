import type { Context } from 'hono'
import { addressOf, type Family, type State } from '../state'
import { resultOf } from '../templates/sittings'

interface Lesson {
  title: string
  /** Name of its drawing under media/resources/. */
  picture: string
  /** Kinds of question groups that it helps with. */
  explains: number[]
  duration: number
  viewCount: number
}

const LESSONS: Lesson[] = [
  {
    title: '介词 at、on、in 到底怎么选？',
    picture: 'lesson-clock',
    explains: [1],
    duration: 186,
    viewCount: 2310,
  },
  {
    title: '阅读文章：先看问题，再找答案',
    picture: 'lesson-reading',
    explains: [2],
    duration: 254,
    viewCount: 1874,
  },
  {
    title: '听力小窍门：抓住人物、时间和地点',
    picture: 'lesson-listening',
    explains: [3, 7, 8, 9, 10],
    duration: 305,
    viewCount: 956,
  },
  {
    title: '填空题里的单复数和动词形式，一次讲清楚',
    picture: 'lesson-words',
    explains: [1, 15, 16],
    duration: 3728,
    viewCount: 642,
  },
]

const FIRST_ID = 40_118

/** Lessons for what a pupil got wrong, and the pupil's own collection of them. */
export const videos: Family = (app, state) => {
  const api = app.basePath('/api/app-student/v2/sec')
  const collections = new Map<string, Set<number>>()

  function collectionOf(c: Context) {
    const { username } = c.get('pupil').user
    const collection = collections.get(username) ?? new Set([FIRST_ID])
    collections.set(username, collection)
    return collection
  }

  /** `wrong`: number and kind of each question that needs explaining. */
  const lessonsFor = (c: Context, wrong: { number: number; type: number }[]) =>
    LESSONS.flatMap(({ title, picture, explains, duration, viewCount }, index) => {
      const questId = wrong.filter(({ type }) => explains.includes(type)).map(({ number }) => number)
      if (!questId.length) return []
      const thumbnail = addressOf(
        state,
        c,
        `/cdn/api/zcommon/v1/static/secured/resource?resourceId=${picture}`,
      )
      const microVideoId = FIRST_ID + index
      const videoId = `c538856dde${microVideoId}`
      return [{ microVideoId, videoId, subjectId: 1, title, thumbnail, duration, viewCount, questId }]
    })

  for (const path of ['/getHomeworkVideoList', '/getPlaylistVideoList']) {
    api.get(path, c => c.json(lessonsFor(c, wrongQuestions(state, c.req.query('sessionUserTrackingId')))))
  }

  app.post('/api/emendbook/v1/sec/getMicroVideo', async c => {
    const questions = await c.req.json<{ questId: number }[]>()
    return c.json(
      lessonsFor(
        c,
        questions.map(({ questId: number }) => ({ number, type: 1 })),
      ),
    )
  })

  const micro = app.basePath('/api/microvideo/v1/sec/videos')
  micro.get('/getCollectionList', c => c.json([...collectionOf(c)]))
  micro.post('/collection', async c => {
    collectionOf(c).add((await c.req.json<{ videoId: number }>()).videoId)
    return c.json({})
  })
  micro.delete('/collection/:id', c => {
    collectionOf(c).delete(Number(c.req.param('id')))
    return c.json({})
  })
}

function wrongQuestions({ sittings }: State, trackingId = '') {
  const sitting = sittings.get(trackingId)
  if (!sitting?.finishedAt) return []
  const groups = resultOf(sitting).QuestionCategorys.flatMap(({ QuestionGroups }) => QuestionGroups)
  return groups
    .flatMap(({ GroupType: type, Questions }) =>
      Questions.map(({ CorrectResponse }) => ({ type, CorrectResponse })),
    )
    .map((question, index) => ({ ...question, number: index + 1 }))
    .filter(({ CorrectResponse }) => CorrectResponse !== 1)
}
