import { beforeEach, expect, test, vi } from 'vitest'
import { root } from '@/core/appState'
import { notices } from '@/core/notices'
import { stubPages } from '@/testing/pages'
import { usePlatform } from '@/testing/platform'
import { runPage } from '@/testing/runPage'
import { paths, texts } from '@/testing/seen'
import { classListController } from './classListController'
import { doubleEggController } from './doubleEggController'

const platform = usePlatform()
const answer = (file: string, body: unknown) => platform.fail(`${file}.json`, 201, { body })
const rows = (count: number) => Array.from({ length: count }, (_, index) => ({ session_name: index + 1 }))

beforeEach(() => {
  platform.signIn()
  Object.assign(notices, { alerts: [], offline: false })
  vi.spyOn(console, 'debug').mockReturnValue()
})

async function openActivity() {
  const { events } = runPage(doubleEggController)
  await vi.waitFor(() => expect(events.loadingFlag).toBe(false))
  return events
}

test('while the classes are at it, the challenge leads to the homework, unless a pupil has no class', async () => {
  const stack = stubPages()
  const events = await openActivity()
  expect(events.isRunning).toBe(true)
  await events.startChallenges()
  expect(paths()).toEqual(['pages/test', 'pages/homeWork/app/task'])
  stack.pop()
  root.user = platform.state.pupils[13].user
  await events.startChallenges()
  expect(paths()).toEqual(['pages/test'])
})

test('the awards come ten to a page', async () => {
  // The challenge is running only for the number 1, not for the text "1".
  answer('stage', { stage: '1' })
  const events = await openActivity()
  await vi.waitFor(() => expect(events.awards).not.toBeNull())
  const table = events.awards?.classes
  const turn = (button: 'prevClick' | 'nextClick') => {
    table?.[button]()
    return [table?.currentPage, table?.rows.length]
  }
  expect(table?.allPages).toBe(3)
  expect(turn('prevClick')).toEqual([1, 10])
  expect(turn('nextClick')).toEqual([2, 10])
  expect(turn('nextClick')).toEqual([3, 5])
  expect(turn('nextClick')).toEqual([3, 5])
  expect(turn('prevClick')).toEqual([2, 10])
})

test.each([
  ['no pupil has won yet', () => answer('personal_achievement', { data: [] })],
  ['a list has no rows', () => answer('session_achievement', {})],
  ['a list does not come', () => platform.fail('session_achievement.json', 500)],
])('the awards are still to come when %s', async (_, prepare) => {
  answer('stage', { stage: 2 })
  prepare()
  const events = await openActivity()
  await vi.waitFor(() => expect(platform.sent('_achievement.json')).toHaveLength(2))
  await new Promise(done => setTimeout(done, 20))
  expect(events).toMatchObject({ isRunning: false, awards: null, failed: false })
  expect(texts()).toEqual([])
})

test.each([
  ['fails', () => platform.fail('stage.json', 500)],
  ['is empty', () => answer('stage', '')],
])('the pupil is told when the phase %s, and can ask again', async (_, prepare) => {
  prepare()
  const events = await openActivity()
  expect(events.failed).toBe(true)
  expect(texts()).toEqual(['网络异常'])
  await events.load()
  expect(events).toMatchObject({ failed: false, isRunning: true })
})

test.each([
  ['a place', { rank: 7 }, 7],
  ['no place yet', { rank: 0 }, '无'],
  ['an empty record', {}, '无'],
])('the ranking shows %s of the own class', async (_, body, place) => {
  const { user } = platform.signIn()
  root.user = { ...user, classDft: { globalSessionId: 860142, schoolName: '', gradeName: '', className: '' } }
  answer('billboard', { data: rows(16) })
  platform.fail('/sec/activity/session_achievement', 201, { body })
  const { events } = runPage(classListController)
  await vi.waitFor(() => expect(events.table.allPages).toBe(2))
  events.table.nextClick()
  expect(events.table.rows).toEqual([{ session_name: 16 }])
  await vi.waitFor(() => expect(events.classOrder).toBe(place))
  expect(platform.sent('/sec/activity/')[0].query.sessionId).toBe('860142')
})
