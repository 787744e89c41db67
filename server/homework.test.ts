import { beforeEach, expect, test } from 'vitest'
import type { LaunchData, SubmitData } from '../src/templates/player/records'
import { createPlatform } from './platform'
import { finishedAnswers } from './tests/answers'
import { contentOf } from './tests/builders'
import { HOMEWORK } from './tests/samples'

const platform = createPlatform()
let authorization = ''

async function call(method: string, path: string, body?: unknown) {
  const answer = await platform.fetch(`http://localhost${path}`, {
    method,
    headers: { 'Content-Type': 'application/json', Authorization: authorization },
    body: body === undefined ? undefined : JSON.stringify(body),
  })
  return { status: answer.status, data: await answer.json() }
}

beforeEach(async () => {
  platform.reset()
  const account = { username: 'chenyutong', password: 'Nibbo2027', identity: 'student' }
  const { data } = await call('POST', '/api/zauth/v1/token/access', account)
  authorization = `${data.token_type} ${data.access_token}`
})

const STUDENT = '/api/app-student/v2/sec'
type Task = Record<string, string>

async function taskNamed(title: string): Promise<Task> {
  const { data } = await call('GET', `${STUDENT}/currentAssessments?page=1&pageSize=100`)
  return data.rows.flatMap((row: { items: Task[] }) => row.items).find((task: Task) => task.title === title)
}

const launch = (
  task: Task,
  path = 'launchTheAssessmentHomework',
  trackingId = task.sessionUserTrackingIdString,
) =>
  call(
    'GET',
    `${STUDENT}/${path}?assessmentId=${task.assessmentIdString}&sessionUserTrackingId=${trackingId}`,
  )

const save = (data: LaunchData, payload: SubmitData) =>
  call('POST', `${STUDENT}/saveTheAssessmentHomework`, {
    ...payload,
    SessionUserTrackingIdString: data.SessionUserTrackingIdString,
  })

const questionsOf = (data: LaunchData) =>
  data.QuestionCategorys.flatMap(({ QuestionGroups }) =>
    QuestionGroups.flatMap(group => contentOf(group).questions),
  )

test('a test comes back as it was left, and takes no answers once it is submitted', async () => {
  const task = await taskNamed('Unit 6 随堂测验')
  expect(task.statusId).toBe(1)
  const { data } = await launch(task)
  const payload = { ...finishedAnswers(data, [1]), IsAssessmentCompleted: false, GroupIndex: 2 }
  expect((await save(data, payload)).status).toBe(200)

  const again: LaunchData = (await launch(task)).data
  expect(again).toMatchObject({ GroupIndex: 2, IsAssessmentCompleted: false })
  const [choice, , , , , , word, , , , , typed] = questionsOf(again)
  expect(choice.Options.map(option => option.IsSelectedByUser)).toEqual([false, true, false, false])
  expect(choice).toMatchObject({ IsQuestionCorrect: 0, FeedbackViewed: false })
  expect(word.UserResponse).toEqual(['A'])
  expect(typed.UserResponse).toEqual(['libraries', 'bigger'])
  expect((await taskNamed(task.title)).statusId).toBe(2)

  expect((await save(data, { ...payload, IsAssessmentCompleted: true })).status).toBe(200)
  expect((await save(data, payload)).status).toBe(409)
  expect(await taskNamed(task.title)).toMatchObject({ statusId: 3, score: 91.7 })
  const review: LaunchData = (await launch(task, 'launchTheHomeworkReview')).data
  expect(questionsOf(review).every(({ FeedbackViewed }) => FeedbackViewed)).toBe(true)
  expect(platform.state.saves.map(({ status }) => status)).toEqual([200, 200, 409])
})

test('an id that was rounded on the way opens no test', async () => {
  const task = await taskNamed('Unit 6 单项选择')
  expect((await launch(task, undefined, String(Number(task.sessionUserTrackingIdString)))).status).toBe(404)
  expect((await launch(task)).status).toBe(200)
})

test('every sample test has questions with a right answer', async () => {
  for (const { title } of HOMEWORK.filter(({ refused }) => !refused)) {
    const { data } = await launch(await taskNamed(title))
    for (const { QuestionId, Options } of questionsOf(data)) {
      expect(
        Options.filter(({ IsOptionCorrect }) => IsOptionCorrect).length,
        `${title} ${QuestionId}`,
      ).toBeGreaterThan(0)
    }
  }
})
