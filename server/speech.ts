import { randomUUID } from 'node:crypto'
import { setTimeout as sleep } from 'node:timers/promises'
import type { IseResult, UnisoundResult } from '../src/platform/speech'
import { sendFile } from './resources'
import { addressOf, type Family } from './state'

/** Controls one of the next speech ratings. Any other field replaces that of the engine's answer. */
export interface SpeechScript {
  /** Milliseconds after which the engine ends the recording by itself. */
  endsAfter?: number
  /** The engine's code for a failure, such as 10118 or 57352. */
  error?: number
  /** Milliseconds that the rating takes. */
  after?: number
  /** No rating ever comes. */
  never?: boolean
  [field: string]: unknown
}

const WAV_HEADER = 44

/** Stands in for the engines that rate speech on a device. Any speech gets a good score. */
export const speech: Family = (app, state) => {
  const recordings = new Map<string, Uint8Array<ArrayBuffer>>()

  /** A recording begins. */
  app.get('/speech/rating', c => c.json({ endsAfter: state.settings.speech[0]?.endsAfter }))

  app.post('/speech/rating', async c => {
    const { endsAfter: _, error, after = 0, never, ...fields } = state.settings.speech.shift() ?? {}
    const sound = new Uint8Array(await c.req.arrayBuffer())
    await (never ? new Promise(() => {}) : sleep(after))
    if (error !== undefined) return c.json({ code: String(error), message: '评测失败' }, 422)

    const { engine, text = '' } = c.req.query()
    const isSilent = sound.length <= WAV_HEADER
    if (engine === 'ise') return c.json({ result: { ...(isSilent ? NOTHING : readAloud(text)), ...fields } })
    const id = randomUUID()
    recordings.set(id, sound)
    const url = addressOf(state, c, `/speech/recordings/${id}`)
    return c.json({ url, result: { ...(isSilent ? {} : spoken(text)), ...fields } })
  })

  app.get('/speech/recordings/:id', c => {
    const sound = recordings.get(c.req.param('id'))
    return sound ? sendFile(c, sound, 'audio/wav') : c.notFound()
  })
}

const NOTHING: IseResult['result'] = { is_rejected: false, except_info: 0 }

const wordsOf = (text: string) => text.match(/[\p{L}\p{N}'’-]+/gu) ?? []

function readAloud(text: string): IseResult['result'] {
  const words = wordsOf(text).map((content, index) => ({
    content,
    global_index: index,
    total_score: 4.5,
    dp_message: 0,
  }))
  return {
    ...NOTHING,
    total_score: 4.5,
    fluency_score: 4.5,
    integrity_score: 5,
    standard_score: 4,
    sentences: [{ content: text, words }],
  }
}

const spoken = (text: string): UnisoundResult['result'] => ({
  score: 81,
  lines: [{ fluency: 85, integrity: 95, pronunciation: 80, words: wordsOf(text).map(() => ({})) }],
})
