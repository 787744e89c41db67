import { beforeEach, expect, test, vi } from 'vitest'
import { runPage } from '@/testing/runPage'
import { type Point, useCurtain } from './curtain'

const close = vi.fn()
const at = (...places: [number, number][]): Point[] => places.map(([x, y]) => ({ x, y }))
/** Two fingers around the middle of the screen. */
const apart = (distance: number) => at([200 - distance / 2, 400], [200 + distance / 2, 400])

function open() {
  const { events } = runPage(() => useCurtain(close, () => ({ width: 400, height: 600 })))
  const view = () => [events.scale, events.x, events.y].map(value => Number(value.toFixed(2)))
  function doubleTap() {
    events.touch(at([10, 10]))
    events.touch(at([10, 10]))
  }
  return { events, view, doubleTap }
}

beforeEach(() => {
  vi.useFakeTimers({ now: 1e12 })
  Object.assign(window, { innerWidth: 400, innerHeight: 800 })
  close.mockClear()
  return () => void vi.useRealTimers()
})

test.each([
  [300, false, 0],
  [301, false, 1],
  [301, true, 0],
])('taps %i ms apart, moved: %s: closes %i times', (pause, isMoved, times) => {
  const { events } = open()
  events.touch(at([10, 10]))
  vi.advanceTimersByTime(pause)
  events.touch(at([10, 10]))
  if (isMoved) events.move(at([12, 10]))
  vi.advanceTimersByTime(500 - pause)
  expect(close).toHaveBeenCalledTimes(times)
})

test('a double tap enlarges the picture, the next one puts it back', () => {
  const { events, view, doubleTap } = open()
  doubleTap()
  expect(view()).toEqual([1.2, 0, 0])
  events.move(at([500, 500]))
  // It moves sideways as far as its edge, but not up or down, where the whole of it fits on the screen.
  expect(view()).toEqual([1.2, 40, 0])
  vi.advanceTimersByTime(400)
  doubleTap()
  expect(view()).toEqual([0.8, 0, 0])
  events.move(at([300, 300]))
  expect(view()).toEqual([0.8, 0, 0])
})

test.each([
  ['too little', 119, 0.8],
  ['within the limits', 150, 1.3],
  ['too much', 220, 0.8],
])('two fingers that part %s', (_, distance, scale) => {
  const { events, view } = open()
  events.touch(at([150, 400]))
  events.touch(apart(100))
  events.move(apart(distance))
  expect(view()).toEqual([scale, 0, 0])
  // When one finger is lifted, the picture must not jump to the other.
  events.move(at([10, 10]))
  expect(view()).toEqual([scale, 0, 0])
  vi.advanceTimersByTime(1000)
  expect(close).not.toHaveBeenCalled()
})
