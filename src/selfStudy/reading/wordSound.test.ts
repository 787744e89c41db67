import { beforeEach, expect, test, vi } from 'vitest'
import { notices } from '@/core/notices'
import { createMediaPlayer, type MediaStatus } from '@/platform/mediaPlayer'
import { runPage } from '@/testing/runPage'
import { texts } from '@/testing/seen'
import type { Word } from './readingService'
import { useWordSound } from './wordSound'

vi.mock('@/platform/mediaPlayer')

/** What the device was asked to play, the newest last. */
const players: { path: string; fail(): void; report(status: MediaStatus): void; release: () => void }[] = []

beforeEach(() => {
  players.length = notices.alerts.length = 0
  vi.mocked(createMediaPlayer).mockImplementation((path, fail, report) => {
    const release = vi.fn()
    players.push({ path, fail: () => fail(undefined), report, release })
    return { play() {}, release } as unknown as ReturnType<typeof createMediaPlayer>
  })
})

const word = (questionId: number, audioUuid = `sound-${questionId}`) => ({ questionId, audioUuid }) as Word

test('a second word takes the place of the first, whose late reports count no more', () => {
  const { events: sound, leave } = runPage(() => useWordSound())
  sound.play(word(1))
  players[0].report('running')
  sound.play(word(2))
  expect(players[0].release).toHaveBeenCalledOnce()
  players[0].report('stopped')
  players[0].fail()
  expect([sound.playing, texts()]).toEqual([2, []])
  expect(players[1].path).toMatch(/\/resource\?resourceId=sound-2$/)
  players[1].report('stopped')
  expect(sound.playing).toBeUndefined()
  leave()
})

test('a sound that does not load is tried again, until it never came', () => {
  const { events: sound, leave } = runPage(() => useWordSound(2))
  sound.play(word(1))
  for (const attempt of [0, 1, 2]) players[attempt].fail()
  expect([players.length, sound.playing, texts()]).toEqual([3, undefined, ['抱歉！音频文件加载失败！']])
  sound.play(word(2))
  players[3].fail()
  expect([players.length, texts().length]).toEqual([4, 2])
  leave()
})

test.each([
  ['no recording', word(1, ''), '抱歉！没有音频文件！'],
  ['one that never comes', word(1), '抱歉！音频文件加载失败！'],
])('a word with %s says so', (_, spoken, text) => {
  vi.useFakeTimers()
  const { events: sound, leave } = runPage(() => useWordSound())
  sound.play(spoken)
  vi.advanceTimersByTime(10_000)
  expect([sound.playing, texts()]).toEqual([undefined, [text]])
  leave()
  vi.useRealTimers()
})
