import { beforeEach, expect, test, vi } from 'vitest'
import { type Travel, untilStalled } from './untilStalled'

beforeEach(() => {
  vi.useFakeTimers()
  return () => void vi.useRealTimers()
})

test('what gets on may take its time, what stands still ends, and so does what nobody wants any more', async () => {
  const caller = new AbortController()
  const travels: Travel[] = []
  const begin = (signal?: AbortSignal) =>
    untilStalled(1000, travel => new Promise(() => travels.push(travel)), signal)
  begin()
  begin()
  begin(caller.signal)
  const ended = () => travels.map(({ signal }) => signal.aborted)

  for (let step = 0; step < 5; step++) {
    await vi.advanceTimersByTimeAsync(900)
    travels[0].moved()
    if (step === 0) caller.abort()
    expect(ended()).toEqual([false, step > 0, true])
  }
  await vi.advanceTimersByTimeAsync(1000)
  expect(ended()).toEqual([true, true, true])
})
