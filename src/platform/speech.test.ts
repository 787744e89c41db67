import { beforeEach, expect, test, vi } from 'vitest'
import { rootConfig } from '@/core/config'
import { usePlatform } from '@/testing/platform'
import { openMicrophone, recordWav } from './recorderWeb'
import { ise, type SpeechError, unisound } from './speech'

vi.mock('./recorderWeb')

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
  const rating = ise.startListening({ text: "It's a cat." })
  await ise.stopListening()
  const { path, result } = await rating
  expect(path).toMatch(/\.wav$/)
  expect(result.sentences?.[0].words.map(({ content }) => content)).toEqual(["It's", 'a', 'cat'])
  expect(platform.sent('/speech/')).toMatchObject([
    { method: 'GET' },
    { method: 'POST', query: { engine: 'ise', text: "It's a cat.", ISE_CATEGORY: 'read_sentence' } },
  ])
})

test('ratings go as the server was told, one after the other', async () => {
  platform.state.settings.speech = [
    { endsAfter: 10, score: 36 },
    { endsAfter: 10, error: 57352 },
    { endsAfter: 10, never: true },
  ]
  expect((await unisound.start({ text: 'pear' })).result.score).toBe(36)
  expect(await unisound.start({ text: 'pear' }).catch(codeOf)).toBe('57352')
  const never = unisound.start({ text: 'pear' }).catch(({ message }) => message)
  await vi.waitFor(() => expect(platform.state.settings.speech).toEqual([]))
  await unisound.cancel()
  expect(await never).toBe('oraleval canceled.')
})

test('without network and without a server that rates there is an error, never a mark', async () => {
  platform.fail('/speech/', 0, { times: 2 })
  expect(await ise.startListening({ text: 'pear' }).catch(codeOf)).toBe('-1')
  expect(await unisound.start({ text: 'pear' }).catch(codeOf)).toBe('-7')

  rootConfig.speechRatingUrl = ''
  expect(await unisound.start({ text: 'pear' }).catch(codeOf)).toBe('UNIMPLEMENTED')
  expect(openMicrophone).not.toHaveBeenCalled()
})

test('a second take before the first has ended is an error of the caller', async () => {
  const complaint = vi.spyOn(console, 'error').mockReturnValue()
  ise.startListening({ text: 'apple' })
  const second = unisound.start({ text: 'pear' }).catch(() => {})
  await vi.waitFor(() => expect(complaint).toHaveBeenCalledOnce())
  await Promise.all([ise.cancel(), unisound.cancel(), second])
})
