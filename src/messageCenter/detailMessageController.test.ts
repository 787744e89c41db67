import { beforeEach, expect, test, vi } from 'vitest'
import { pressBack } from '@/core/backStack'
import { launch } from '@/core/launch'
import type { Page } from '@/core/navigator'
import { stubPages } from '@/testing/pages'
import { usePlatform } from '@/testing/platform'
import { runPage } from '@/testing/runPage'
import { paths } from '@/testing/seen'
import { detailMessageController } from './detailMessageController'

const platform = usePlatform()
beforeEach(() => {
  platform.signIn()
  vi.spyOn(console, 'debug').mockReturnValue()
  return () => {
    location.hash = ''
  }
})

test.each([
  ['', { messageId: 'm1' }, 'm1/1/2'],
  ['', { messageId: 50291, studentShare: true }, 'review/50291'],
  ['#/detailMessage?id=42&from=share', undefined, 'review/42'],
  ['', { messageId: '../users?' }, '..%2Fusers%3F/1/2'],
  ['#/detailMessage?id=..%2F..%2Fusers', undefined, 'review/..%2F..%2Fusers'],
])('%s %j asks for %s', async (hash, data, path) => {
  location.hash = hash
  const sent = vi.spyOn(globalThis, 'fetch')
  runPage(detailMessageController, data).leave()
  await vi.waitFor(() => expect(sent).toHaveBeenCalled())
  expect((sent.mock.calls[0][0] as Request).url).toContain(`/sec/records/${path}`)
})

test('a message that was opened by its address has no way back', () => {
  location.hash = '#/detailMessage?id=42'
  const stack = stubPages('pages/home')
  const { events, page, leave } = runPage(detailMessageController, undefined, 'detail')
  stack.push(page as Page)
  expect(events.isAlone).toBe(true)
  pressBack()
  expect(paths()).toEqual(['pages/home', 'detail'])
  leave()
})

test('a message that needs a sign-in is there after it', async () => {
  location.hash = '#/detailMessage?id=42'
  platform.fail('/review/42', 403)
  const { events, leave } = runPage(detailMessageController)
  await vi.waitFor(() => expect(events.isRefused).toBe(true))
  events.enter()
  expect(launch.urlSchemeData).toBe('app://detailMessage?id=42')
  launch.urlSchemeData = ''
  leave()
})

test.each([
  ['did not come', 500],
  ['came empty', 201],
])('the time is left out where the server says so, and what %s can be asked for again', async (_, status) => {
  platform.fail('/records/50201-6', status)
  const { events, leave } = runPage(detailMessageController, { messageId: '50201-6' })
  await vi.waitFor(() => expect(events.failed).toBe(true))
  await events.load()
  expect(events).toMatchObject({ failed: false, time: '', detailMessage: { messageTitle: '本周学习小结' } })
  leave()
})
