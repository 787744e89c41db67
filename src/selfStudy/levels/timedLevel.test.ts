import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { question } from '@/common-components/dialogs/asking'
import { globalNavigator } from '@/core/navigator'
import { notices, showAlert } from '@/core/notices'
import { runPage } from '@/testing/runPage'
import { texts } from '@/testing/seen'
import { gameProgress } from './progress'
import { type TimedGame, useTimedLevel } from './timedLevel'

const progress = gameProgress<TimedGame>({ typeCode: 'MATCHING_WORD', textbookId: 7, levelId: 1 })
const answerData = { questionTotalCount: 3, questionCorrectCount: 1, duration: 0 }
const kept = () => progress.read()?.answerData

beforeEach(() => {
  vi.useFakeTimers()
  notices.alerts.splice(0)
})
let end = () => {}
afterEach(() => {
  end()
  vi.useRealTimers()
})

/** A level whose result is being sent until the test resolves or rejects it. */
async function play(more: Partial<Parameters<typeof useTimedLevel<TimedGame, string>>[1]> = {}) {
  const answer = { resolve: (_: string) => {}, reject: (_: unknown) => {} }
  const rules = {
    progress,
    load: async () => ({ answerData: { ...answerData } }),
    save: vi.fn(
      (_seconds: number) =>
        new Promise<string>((resolve, reject) => {
          Object.assign(answer, { resolve, reject })
        }),
    ),
    saveFailed: () => showAlert('', 'not saved'),
    saved: vi.fn(() => true),
    left: vi.fn(),
  }
  const game = reactive({ answerData: { ...answerData } })
  const run = runPage(() => useTimedLevel<TimedGame, string>(game, { ...rules, ...more }))
  run.show()
  end = run.leave
  vi.spyOn(globalNavigator, 'close').mockImplementation(page => void (page === run.page && run.leave()))
  await vi.advanceTimersByTimeAsync(0)
  return { ...run.events, rules, answer }
}

async function confirmExit(level: Awaited<ReturnType<typeof play>>['level']) {
  level.returnPage()
  await vi.advanceTimersByTimeAsync(0)
  question.value?.answer(true)
  await vi.advanceTimersByTimeAsync(0)
}

test('a level that was left goes on where it stood', async () => {
  const first = await play()
  await vi.advanceTimersByTimeAsync(40_000)
  await confirmExit(first.level)
  expect(first.rules.left).toHaveBeenCalledOnce()
  expect(kept()).toEqual({ ...answerData, duration: 40 })

  const { level } = await play({ load: () => Promise.reject(new Error('not asked')) })
  await vi.advanceTimersByTimeAsync(2000)
  expect([level.phase, level.seconds, level.answerData.questionCorrectCount]).toEqual(['playing', 42, 1])
})

test('as long as there is no level yet, leaving it asks nothing', async () => {
  const { level, rules } = await play({ load: () => new Promise(() => {}) })
  level.returnPage()
  expect(globalNavigator.close).toHaveBeenCalledOnce()
  // It may have followed a level that was won just now.
  expect(rules.left).toHaveBeenCalledOnce()
})

test.each([
  ['nothing', async () => undefined],
  ['a failure', () => Promise.reject(new Error())],
])('a level closes when the server has %s to play', async (_, load) => {
  const { rules } = await play({ load })
  expect(texts()).toEqual(['数据加载失败，请联系客服'])
  expect(globalNavigator.close).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1000)
  expect(globalNavigator.close).toHaveBeenCalledOnce()
  expect(rules.left).toHaveBeenCalledOnce()
})

test('the last feedback counts, the way to the server does not', async () => {
  const { level, finish, rules, answer } = await play()
  await vi.advanceTimersByTimeAsync(5000)
  finish({ isCorrect: true })
  expect(level.feedback).toEqual({ isCorrect: true })
  await vi.advanceTimersByTimeAsync(4000)
  expect([level.seconds, rules.save.mock.calls]).toEqual([6, [[6]]])
  answer.resolve('stars')
  await vi.advanceTimersByTimeAsync(0)
  expect(rules.saved).toHaveBeenCalledWith('stars')
})

test('a finished game is never kept, whoever leaves while it is handed in', async () => {
  const { level, keep, finish, rules, answer } = await play()
  keep()
  const before = kept()
  await vi.advanceTimersByTimeAsync(3000)
  finish()
  await confirmExit(level)
  expect(kept()).toEqual(before)
  answer.resolve('stars')
  await vi.advanceTimersByTimeAsync(0)
  expect([kept(), rules.saved.mock.calls, rules.left.mock.calls.length]).toEqual([undefined, [], 2])
})

test.each([
  ['waits', false],
  ['has left', true],
])('whoever %s hears that the server did not take a level, and plays on later', async (_, leaves) => {
  const { level, keep, finish, rules, answer } = await play()
  keep()
  finish()
  if (leaves) await confirmExit(level)
  answer.reject({ status: 500 })
  await vi.advanceTimersByTimeAsync(0)
  expect(globalNavigator.close).toHaveBeenCalled()
  expect(rules.left).toHaveBeenCalled()
  expect([texts(), kept()]).toEqual([['not saved'], answerData])
})

test('a result that can’t be shown leads back to the list', async () => {
  const { finish, rules, answer } = await play({ saved: () => false })
  finish()
  answer.resolve('stars')
  await vi.advanceTimersByTimeAsync(0)
  expect([vi.mocked(globalNavigator.close).mock.calls.length, rules.left.mock.calls.length]).toEqual([1, 1])
})

test('where a network is needed, the last answer waits for it and costs no time', async () => {
  let isOnline = false
  const gate = async (action: () => unknown) => {
    if (isOnline) await action()
    return isOnline
  }
  const { level, finish, rules } = await play({ gate })
  const told = finish({ isCorrect: true })
  // The app may be closed before the pupil has read it.
  expect(kept()).toEqual(answerData)
  await vi.advanceTimersByTimeAsync(1000)
  await told
  expect([level.phase, rules.save.mock.calls.length, kept()]).toEqual(['playing', 0, answerData])
  await vi.advanceTimersByTimeAsync(30_000)
  isOnline = true
  finish({ isCorrect: true })
  await vi.advanceTimersByTimeAsync(1000)
  expect(rules.save.mock.calls).toEqual([[1]])
})

test('the clock stands while the level is out of sight', async () => {
  const { level } = await play()
  const look = vi.spyOn(document, 'visibilityState', 'get')
  await vi.advanceTimersByTimeAsync(5000)
  look.mockReturnValue('hidden')
  await vi.advanceTimersByTimeAsync(10_000)
  look.mockReturnValue('visible')
  showAlert('提示', '该休息一下眼睛了')
  await vi.advanceTimersByTimeAsync(10_000)
  notices.alerts.pop()
  await vi.advanceTimersByTimeAsync(5000)
  expect(level.seconds).toBe(10)
})
