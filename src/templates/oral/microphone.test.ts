import { expect, test, vi } from 'vitest'
import type { Rating, SpeechEngine } from './engines'
import { microphone } from './microphone'

test('where the shell rates only one answer at a time, the next one waits for the score', async () => {
  let rate = (_: Rating) => {}
  const start = vi.fn(() => new Promise<Rating>(resolve => (rate = resolve)))
  const engine = {
    start,
    stop: async () => {},
    isInShell: () => true,
  } as Partial<SpeechEngine> as SpeechEngine
  const task = { text: 'pear', silence: 0 }
  const first = microphone.record(engine, task, () => {})
  await vi.waitFor(() => expect(start).toHaveBeenCalledOnce())
  microphone.letGo()
  microphone.record(engine, task, () => {})
  const rating = { score: 80 } as Rating
  rate(rating)
  expect(await first).toEqual({ rating })
  await vi.waitFor(() => expect(start).toHaveBeenCalledTimes(2))
})
