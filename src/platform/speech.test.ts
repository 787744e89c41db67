import { beforeEach, expect, test, vi } from 'vitest'
import { rootConfig } from '@/core/config'
import { usePlatform } from '@/testing/platform'
import { files } from './files'
import { openMicrophone, recordWav } from './recorderWeb'
import { canRate, ise, type SpeechError, unisound } from './speech'

vi.mock('./recorderWeb')
// Nobody waits here until a recording is sent again.
vi.mock('@vueuse/core', async original => ({ ...(await original<object>()), promiseTimeout: async () => {} }))

const platform = usePlatform()

beforeEach(() => {
  vi.mocked(openMicrophone)
    .mockReset()
    .mockResolvedValue({} as MediaStream)
  vi.mocked(recordWav).mockImplementation(async (_, end) => {
    if (!end.aborted) await new Promise(ended => end.addEventListener('abort', ended))
    return new Blob(['a sound of more than forty-four bytes, so there is something to rate'])
  })
})

const codeOf = ({ code }: SpeechError) => code

test('the server hears what was said, for which text and with which settings', async () => {
  await ise.setParameter({ key: 'ISE_CATEGORY', parameter: 'read_sentence' })
  await ise.start({ text: "It's a cat." })
  await ise.stop()
  const { path, result } = await ise.rating()
  expect(path).toMatch(/\.wav$/)
  expect(result.sentences?.[0].words.map(({ content }) => content)).toEqual(["It's", 'a', 'cat'])
  expect(platform.sent('/speech/')).toMatchObject([
    { method: 'GET' },
    { method: 'POST', query: { engine: 'ise', text: "It's a cat.", ISE_CATEGORY: 'read_sentence' } },
  ])
})

test('a device without room for the recording still tells the score', async () => {
  vi.spyOn(files, 'keep').mockRejectedValue(new Error('no room'))
  await ise.start({ text: 'pear' })
  await ise.stop()
  expect(await ise.rating()).toMatchObject({ path: '', result: { total_score: 4.5 } })
})

test('ratings go as the server was told, one after the other', async () => {
  platform.state.settings.speech = [
    { endsAfter: 10, score: 36 },
    { endsAfter: 10, error: 57352 },
    { endsAfter: 10, never: true },
  ]
  await unisound.start({ text: 'pear' })
  expect((await unisound.rating()).result.score).toBe(36)
  await unisound.start({ text: 'pear' })
  expect(await unisound.rating().catch(codeOf)).toBe('57352')
  await unisound.start({ text: 'pear' })
  await vi.waitFor(() => expect(platform.state.settings.speech).toEqual([]))
  await unisound.cancel()
})

test('what one recording was set to does not reach the next', async () => {
  for (const type of ['G', undefined] as const) {
    if (type) await unisound.setServiceType({ type })
    await unisound.start({ text: 'pear' })
    await unisound.cancel()
  }
  expect(platform.sent('/speech/').map(({ query }) => query.serviceType)).toEqual(['G', undefined])
})

test('without network there is an error, without a server that rates there is nobody to ask', async () => {
  platform.fail('/speech/', 0, { times: 2 })
  expect(await ise.start({ text: 'pear' }).catch(codeOf)).toBe('-1')
  expect(await unisound.start({ text: 'pear' }).catch(codeOf)).toBe('-7')
  expect(openMicrophone).not.toHaveBeenCalled()

  expect(canRate(ise)).toBe(true)
  rootConfig.speechRatingUrl = ''
  expect(canRate(ise)).toBe(false)
})

test.each([
  ['for a moment costs no answer', 2, 4.5],
  ['for longer is told', 3, '-1'],
])('a line that is gone %s', async (_, times, outcome) => {
  await ise.start({ text: 'pear' })
  platform.fail('/speech/', 0, { times })
  await ise.stop()
  expect(await ise.rating().then(({ result }) => result.total_score, codeOf)).toBe(outcome)
})

test('a server that does not answer holds nobody up before the recording', async () => {
  platform.fail('/speech/', 200, { delay: 60_000 })
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const started = ise.start({ text: 'pear' }).catch(codeOf)
  await vi.advanceTimersByTimeAsync(10_000)
  vi.useRealTimers()
  expect(await started).toBe('-1')
  expect(openMicrophone).not.toHaveBeenCalled()
})

test('a second take before the first has ended is an error of the caller', async () => {
  const complaint = vi.spyOn(console, 'error').mockReturnValue()
  await ise.start({ text: 'apple' })
  await unisound.start({ text: 'pear' })
  expect(complaint).toHaveBeenCalledOnce()
  await Promise.all([ise.cancel(), unisound.cancel()])
})
