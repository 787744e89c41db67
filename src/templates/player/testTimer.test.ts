import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { nextTick, ref } from 'vue'
import { createTestTimer, timeFormat } from './testTimer'

const every = (milliseconds: number, tick: () => void) => {
  const timer = setInterval(tick, milliseconds)
  return () => clearInterval(timer)
}

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it.each([
  [3725, '01:02:05'],
  [360000, '100:00:00'],
  [0, '00:00:00'],
  [-5, '00:00:00'],
])('writes %i seconds as %s', (seconds, text) => expect(timeFormat(seconds * 1000)).toBe(text))

it.each([
  { secLen: 5, texts: '00:00:05 00:00:04 00:00:03 00:00:02 00:00:01 00:00:00', over: 5 },
  { secLen: 0, texts: '00:00:00 00:00:00', over: 1 },
  { secLen: '' as const, texts: '00:00:00 00:00:00', over: 1 },
  { secLen: -3, texts: '00:00:00 00:00:00', over: 1 },
])('counts "$secLen" seconds down and ends once', ({ secLen, texts, over }) => {
  const onTimeOver = vi.fn()
  const timer = createTestTimer({ secLen, autoPlay: true, onTimeOver, every })
  const shown = [timer.countDownText]
  for (let second = 1; second <= over; second++) {
    expect(onTimeOver).not.toHaveBeenCalled()
    vi.advanceTimersByTime(1000)
    shown.push(timer.countDownText)
  }
  vi.advanceTimersByTime(5000)
  expect(shown.join(' ')).toBe(texts)
  expect(timer.status).toBe('over')
  expect(onTimeOver).toHaveBeenCalledOnce()
})

it('drops the part of a second before a pause, and never runs two ticks', () => {
  const timer = createTestTimer({ secLen: 60, every })
  expect([timer.status, timer.countDownText]).toEqual(['init', '00:01:00'])
  timer.play()
  vi.advanceTimersByTime(1500)
  timer.pause()
  vi.advanceTimersByTime(9000)
  timer.play()
  timer.play()
  vi.advanceTimersByTime(999)
  expect(timer.countDownText).toBe('00:00:59')
  vi.advanceTimersByTime(1)
  expect(timer.countDownText).toBe('00:00:58')
})

it('starts anew when the length changes, playing only if it may', async () => {
  const secLen = ref(60)
  const autoPlay = ref(true)
  const timer = createTestTimer({ secLen, autoPlay, every })
  vi.advanceTimersByTime(2000)
  autoPlay.value = false
  secLen.value = 90
  await nextTick()
  vi.advanceTimersByTime(2000)
  expect([timer.status, timer.countDownText]).toEqual(['init', '00:01:30'])
})
