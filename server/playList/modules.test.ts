/*
 * Runs two scenarios against the platform's student routes by handing requests straight to
 * platform.fetch. Before each test the state is reset and a session is opened for the first pupil,
 * and `call` sends that session's header with every request. `find` walks from textbook to module,
 * so the ids come from the answers themselves. The first scenario launches, submits and reads back
 * attempts in a strict order, as its assertions depend on the attempts made before them.
 */
import { beforeEach, expect, test } from 'vitest'
import { prepareSubmitData } from '../../src/templates/player/builders'
import type { LaunchData } from '../../src/templates/player/records'
import { createPlatform } from '../platform'
import { finishedAnswers } from '../templates/answers'

const platform = createPlatform()
let authorization = ''

/**
 * A body turns the request into a POST. The answer is parsed as JSON whatever its status, so a
 * refusal must carry JSON as well.
 */
async function call(path: string, query: Record<string, unknown> = {}, body?: object) {
  const address = new URL(`/api/app-student/v2/sec/${path}`, 'http://localhost')
  for (const [name, value] of Object.entries(query)) address.searchParams.set(name, String(value))
  const answer = await platform.fetch(address, {
    method: body ? 'POST' : 'GET',
    headers: { 'Content-Type': 'application/json', Authorization: authorization },
    body: body && JSON.stringify(body),
  })
  return { status: answer.status, data: await answer.json() }
}

beforeEach(() => {
  platform.reset()
  const { token_type, access_token } = platform.state.sessions.open(platform.state.pupils[0])
  authorization = `${token_type} ${access_token}`
})

/**
 * getTextbooks reads the class as globalSessionId and getCurriculums as sessionId, so both names
 * are sent.
 */
const SEVEN_TWO = { globalSessionId: 860142, sessionId: 860142 }

/** Goes through the lists, by the first row of each or the one with this title. */
async function find(title: string) {
  const [{ textbookId }] = (await call('getTextbooks', { ...SEVEN_TWO, subjectId: 1 })).data
  for (const { curriculumId } of (await call('getCurriculums', { ...SEVEN_TWO, textbookId })).data) {
    for (const { courseId } of (await call('getCourses', { ...SEVEN_TWO, curriculumId })).data) {
      const { data } = await call('getSectionAndModuleOfOneCourse', { courseId })
      const modules = data.flatMap((section: { modules: { moduleTitle: string }[] }) => section.modules)
      const found = modules.find(({ moduleTitle }: { moduleTitle: string }) => moduleTitle === title)
      if (found) return found
    }
  }
}

test('each attempt at a module keeps its own answers, and none is given beyond the last', async () => {
  // A function, because status, score and attempts left have to be read afresh after each step.
  const module = () => find('核心词汇闯关')
  const { assessmentIdString: assessmentId, sessionUserTrackingIdString: sessionUserTrackingId } =
    await module()
  const launch = (attemptNo: number) =>
    call('launchTheAssessmentPlaylist', { assessmentId, sessionUserTrackingId, attemptNo })
  async function take(attemptNo: number, wrong: number[]) {
    const data: LaunchData = (await launch(attemptNo)).data
    const payload = prepareSubmitData(data, { channel: 'playlist', attemptNo })
    const answer = { ...payload, ...finishedAnswers(data, wrong) }
    expect((await call('saveTheAssessmentHomework', {}, answer)).status).toBe(200)
  }

  expect(await module()).toMatchObject({ statusId: 1, percentScore: null, attemptsLeft: 2 })
  // Attempt 2 is refused while attempt 1 has not been finished.
  expect((await launch(2)).status).toBe(403)
  await take(1, [1, 2, 3])
  expect(await module()).toMatchObject({
    statusId: 3,
    percentScore: 50,
    attemptsLeft: 1,
    completeAttempts: 1,
  })
  await launch(2)
  // An attempt that is merely open changes the status but leaves the score of the last finished
  // one.
  expect(await module()).toMatchObject({ statusId: 2, percentScore: 50 })
  await take(2, [])
  // Attempt 3 would be next in order, yet both allowed attempts are used up.
  expect((await launch(3)).status).toBe(403)

  const score = async (attemptNo: number) =>
    (await call('getPlaylistScoreInfo', { sessionUserTrackingId, attemptNo })).data.percentScore
  expect([await score(1), await score(2)]).toEqual([50, 100])
  const lessons = async (attemptNo: number) =>
    (await call('getPlaylistVideoList', { sessionUserTrackingId, attemptNo })).data.length
  expect([await lessons(1), await lessons(2)]).toEqual([2, 0])
  const { data } = await call('getAssessmentDetails', { assessmentId, sessionUserTrackingId })
  expect(data).toMatchObject([
    { AttemptNo: 2, PerscentScore: 100 },
    { AttemptNo: 1, PerscentScore: 50 },
  ])
})

test('a module is found by the exact text of its ids only', async () => {
  // Ids this long lie beyond 2^53, so the numeric field is rounded and its text no longer matches.
  const { sessionUserTrackingId, sessionUserTrackingIdString } = await find('句型转换')
  const review = (id: unknown) => call('launchThePlaylistReview', { sessionUserTrackingId: id, attemptNo: 1 })
  expect((await review(sessionUserTrackingId)).status).toBe(404)
  expect((await review(sessionUserTrackingIdString)).status).toBe(200)
})
