import { bytesToHex, randomBytes } from '@noble/hashes/utils.js'
import { rootConfig } from '@/core/config'
import { keepFile } from './filesWeb'
import { openMicrophone, recordWav } from './recorderWeb'
import {
  type IseEngine,
  type IseResult,
  type SpeechError,
  UNISOUND_CANCELED,
  type UnisoundEngine,
  type UnisoundResult,
} from './speech'

/** What an engine reports when it may not record, and when it finds no network. */
interface Codes {
  refused: string
  offline: string
}

const fault = (code: string, message: string) =>
  Object.assign(new Error(message), { code }) satisfies SpeechError

/** Recordings and ratings under way. Both engines share one microphone: there must never be two. */
let openTakes = 0

/**
 * An engine for browsers. It records for real, and the server that the configuration names rates the recording.
 * Without such a server there is no engine: marks must never be made up here.
 */
function webEngine<Rating>(engine: string, codes: Codes) {
  const settings = {}
  let take: { end: AbortController; cancel: AbortController; rating: Promise<unknown> } | undefined

  async function ask<Answer>(text: string, request: RequestInit): Promise<Answer> {
    const query = new URLSearchParams({ engine, text, ...settings })
    const answer = await fetch(`${rootConfig.speechRatingUrl}?${query}`, request).catch(() => null)
    const record = await answer?.json().catch(() => null)
    if (answer?.ok && record) return record
    throw fault(record?.code ?? codes.offline, record?.message ?? '网络异常')
  }

  async function run(text: string, end: AbortController, signal: AbortSignal) {
    // Like the engines of a device, the server may end a recording by itself.
    const { endsAfter } = await ask<{ endsAfter?: number }>(text, { signal })
    const microphone = await openMicrophone().catch(error => {
      throw fault(codes.refused, String(error))
    })
    if (endsAfter) setTimeout(() => end.abort(), endsAfter)
    const sound = await recordWav(microphone, end.signal).catch(({ message }) => {
      throw fault('interrupted', message)
    })
    return { sound, rating: await ask<Rating>(text, { method: 'POST', body: sound, signal }) }
  }

  return {
    set: async (changes: object) => void Object.assign(settings, changes),

    /** Resolves with nothing once it was cancelled. */
    async start(text: string) {
      if (!rootConfig.speechRatingUrl) throw fault('UNIMPLEMENTED', 'No server rates speech for this browser')
      if (openTakes++) console.error(`speech: "${text}" began while another take was open`)
      const [end, cancel] = [new AbortController(), new AbortController()]
      const rating = run(text, end, cancel.signal).finally(() => openTakes--)
      take = { end, cancel, rating }
      return rating.catch(error => {
        if (!cancel.signal.aborted) throw error
      })
    },

    stop: async () => take?.end.abort(),

    async cancel() {
      take?.cancel.abort()
      take?.end.abort()
      await take?.rating.catch(() => {})
    },
  }
}

const iseEngine = webEngine<Omit<IseResult, 'path'>>('ise', { refused: '20006', offline: '-1' })
const unisoundEngine = webEngine<UnisoundResult>('unisound', { refused: '65527', offline: '-7' })

export const iseWeb: IseEngine = {
  setParameter: ({ key, parameter }) => iseEngine.set({ [key]: parameter }),
  async startListening({ text }) {
    const take = await iseEngine.start(text)
    if (!take) return new Promise(() => {})
    const path = `recordings/${bytesToHex(randomBytes(16)).toUpperCase()}.wav`
    await keepFile(path, take.sound)
    return { path, ...take.rating }
  },
  stopListening: iseEngine.stop,
  cancel: iseEngine.cancel,
}

export const unisoundWeb: UnisoundEngine = {
  setConnectTimeout: ({ milliseconds }) => unisoundEngine.set({ connectTimeout: milliseconds }),
  setUid: unisoundEngine.set,
  setServiceType: ({ type }) => unisoundEngine.set({ serviceType: type }),
  setVadEnable: ({ on }) => unisoundEngine.set({ vadEnable: on }),
  setVadAfterMs: ({ value }) => unisoundEngine.set({ vadAfterMs: value }),
  async start({ text }) {
    const take = await unisoundEngine.start(text)
    if (!take) throw fault('', UNISOUND_CANCELED)
    return take.rating
  },
  stop: unisoundEngine.stop,
  cancel: unisoundEngine.cancel,
}
