import { beforeEach, expect, test, vi } from 'vitest'
import { globalNavigator } from '@/core/navigator'
import { notices } from '@/core/notices'
import { usePlatform } from '@/testing/platform'
import { runPage } from '@/testing/runPage'
import { texts } from '@/testing/seen'
import { historyScoreController } from './historyScoreController'
import type { ModuleItem } from './modules'

const platform = usePlatform()
const ITEM: ModuleItem = {
  channel: 'playlist',
  subjectId: 1,
  sessionUserTrackingId: '1405119823246954512',
  assessmentId: '1331207466015985266',
  allowedAttempts: 3,
  attemptsLeft: 1,
}
const attempt = (AttemptNo: number, PerscentScore: number) => ({
  AttemptNo,
  PerscentScore,
  CompleteTime: '/Date(1520000000000)/',
  CourseId: 5,
  ModuleId: 6,
  AssessmentId: Number(ITEM.assessmentId),
  AssessmentIdString: ITEM.assessmentId,
  CourseSessionId: 7,
})

/** The server answers the next request to this path with these records. */
const answer = (path: string, body: unknown) => platform.fail(path, 201, { body })

beforeEach(() => {
  notices.alerts.length = 0
  vi.spyOn(globalNavigator, 'pushPage').mockResolvedValue(null)
  vi.spyOn(globalNavigator, 'replace').mockResolvedValue(null)
  vi.spyOn(globalNavigator, 'close').mockReturnValue()
})

async function openHistory() {
  answer('/getAssessmentDetails', [attempt(3, 85.5), attempt(2, 85.5), attempt(1, 40)])
  const run = runPage(historyScoreController, ITEM)
  await vi.waitFor(() => expect(run.events.newest).toBeTruthy())
  return run
}

test('every attempt opens its own report', async () => {
  const { events } = await openHistory()
  expect(events.max).toBe(85.5)
  expect(events.newest?.AttemptNo).toBe(3)
  expect(events.others.map(({ AttemptNo }) => AttemptNo)).toEqual([2, 1])
  await events.toReport(1)
  await events.toReport(3)
  for (const [call, attemptNo] of [1, 3].entries()) {
    const data = { ...ITEM, attemptNo, courseId: 5, moduleId: 6, courseSessionId: 7 }
    expect(globalNavigator.pushPage).toHaveBeenNthCalledWith(call + 1, 'pages/templates/taskReport', { data })
  }
})

test('the next attempt takes the place of the page, once', async () => {
  const { events, page } = await openHistory()
  answer('/getModuleAndTrackingDetail', [{ dueDate: null }])
  await Promise.all([events.answerAgain(), events.answerAgain()])
  expect(globalNavigator.replace).toHaveBeenCalledExactlyOnceWith(page, 'pages/templates/templateEnglish', {
    data: expect.objectContaining({ attemptNo: 4 }),
  })
})

test('no next attempt begins once the module has closed', async () => {
  const { events } = await openHistory()
  answer('/getModuleAndTrackingDetail', [{ dueDate: 1_520_000_000 }])
  await events.answerAgain()
  expect(texts()).toEqual(['该课件已经过期，请联系系统管理员。'])
  expect(globalNavigator.replace).not.toHaveBeenCalled()
})

test.each([
  ['a failure', () => platform.fail('/getAssessmentDetails', 500)],
  ['no attempt at all', () => answer('/getAssessmentDetails', [])],
])('after %s the page says so and closes itself', async (_, prepare) => {
  vi.useFakeTimers()
  prepare()
  const { page } = runPage(historyScoreController, ITEM)
  await vi.waitFor(() => expect(texts()).toEqual(['连接出错了，将会自动回到上一步']))
  expect(globalNavigator.close).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(2000)
  expect(globalNavigator.close).toHaveBeenCalledWith(page, undefined)
  vi.useRealTimers()
})
