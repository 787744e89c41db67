import { beforeEach, expect, test } from 'vitest'
import type { LaunchItem } from '../../src/common-components/homework/launchItem'
import { prepareDealData, prepareSubmitData } from '../../src/templates/player/builders'
import type { LaunchData, SubmitData } from '../../src/templates/player/records'
import { createPlatform } from '../platform'
import { finishedAnswers } from '../templates/answers'
import { contentOf } from '../templates/builders'
import { HOMEWORK } from '../templates/samples'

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

const WITH_QUESTIONS = HOMEWORK.filter(
  ({ title, due = 0, sections, forClub, record }) =>
    due >= 0 &&
    Object.keys(sections).length &&
    !forClub &&
    !record?.isOral &&
    !/未开放|题目缺失|听写|书面表达|小作文/.test(title),
).map(({ title }) => title)

test.each(WITH_QUESTIONS)('%s: what the client saves is what it gets back', async title => {
  const task = await taskNamed(title)
  const item: LaunchItem = { channel: 'homework', homeworkType: 'NORMAL' }
  const first: LaunchData = (await launch(task, 'reLaunchHomework')).data
  for (const { Options } of questionsOf(first)) {
    expect(Options.some(({ IsOptionCorrect }) => IsOptionCorrect)).toBe(true)
  }
  await save(first, { ...finishedAnswers(first, [2]), IsAssessmentCompleted: false })

  const left = prepareSubmitData((await launch(task)).data, item)
  expect(countAnswered(left)).toBe(prepareDealData(first).questionAmount)
  expect((await save(first, left)).status).toBe(200)
  expect(withoutTraces(prepareSubmitData((await launch(task)).data, item))).toEqual(withoutTraces(left))
})

const answersIn = ({ QuestionCategorys }: SubmitData) =>
  QuestionCategorys.flatMap(({ QuestionGroups }) => QuestionGroups.flatMap(({ Questions }) => Questions))
const countAnswered = (payload: SubmitData) =>
  answersIn(payload).filter(({ UserResponse, BlankAnswers }) => UserResponse.length + BlankAnswers.length > 0)
    .length
const withoutTraces = (payload: SubmitData) =>
  answersIn(payload).map(({ traceBlankAnswers: _, ...answer }) => answer)

test('homework that cannot be taken', async () => {
  expect((await launch(await taskNamed('Unit 7 预习（未开放）'))).status).toBe(403)
  const { data } = await launch(await taskNamed('Unit 6 预习（题目缺失）'))
  expect(() => prepareDealData(data)).toThrow('数据异常')
})

test('a correction asks the wrong questions again, and the next attempt those still wrong', async () => {
  const task = await taskNamed('Unit 5 复习与订正')
  expect(task).toMatchObject({ statusId: 3, emendStatus: 'STATUS_TO_BE' })
  const correction = (attempt: number) =>
    call(
      'GET',
      `/api/emend/v1/sec/homework/launch?sessionUserTrackingId=${task.sessionUserTrackingIdString}&attemptNo=${attempt}`,
    )
  const { data } = await correction(1)
  expect(data).toMatchObject({ Type: 'emend', AttemptNo: 1, IsAssessmentCompleted: false })
  expect(questionsOf(data)).toHaveLength(5)

  const payload = prepareSubmitData(data, { channel: 'errorCorrection' })
  const answered = { ...payload, ...finishedAnswers(data, [4]) }
  expect((await call('PUT', '/api/emend/v1/sec/homework/save', answered)).status).toBe(200)
  expect((await taskNamed(task.title)).emendStatus).toBe('STATUS_ONLY_ERROR')
  expect(questionsOf((await correction(2)).data)).toHaveLength(1)
})

test('a practice of the error book can be looked at again', async () => {
  const practise = (body: object) => call('POST', '/api/emendbook/v1/sec/getPractice', body)
  const { data } = await practise({ feature: 2, subjectId: 1 })
  const payload = { ...prepareSubmitData(data, { channel: 'errorBook' }), ...finishedAnswers(data, [1]) }
  expect((await call('POST', '/api/emendbook/v1/sec/saveEmendbook', payload)).status).toBe(200)

  const review = (await practise({ feature: 6, practiceId: data.PracticeId })).data
  expect(questionsOf(review).filter(({ IsQuestionCorrect }) => IsQuestionCorrect === 0)).toHaveLength(1)
  platform.state.settings.practice = 'empty'
  expect((await practise({ feature: 2, subjectId: 1 })).data.QuestionCategorys).toEqual([])
})

test('every sound and picture of the tests can be fetched, sounds also in parts', async () => {
  const texts = JSON.stringify(HOMEWORK)
  const ids = texts.matchAll(/AudioResourceUUId":"([^"]+)|resourceId=([\w-]+)/g)
  for (const [, sound, picture] of ids) {
    const address = `http://localhost/cdn/api/zcommon/v1/static/secured/resource?resourceId=${sound ?? picture}`
    expect((await platform.fetch(address)).status, address).toBe(200)
    if (!sound) continue
    const part = await platform.fetch(address, { headers: { Range: 'bytes=0-1' } })
    expect(part.status).toBe(206)
    expect((await part.arrayBuffer()).byteLength).toBe(2)
  }
})
