import { promiseTimeout } from '@vueuse/core'
import { root } from '@/core/appState'
import { fileNameOf } from '@/core/util'
import {
  canRate,
  type IseResult,
  ise,
  isInShell,
  type SpeechError,
  type UnisoundResult,
  unisound,
} from '@/platform/speech'
import type { OralAnswer, SoundDetail, WordDetail } from './records'

export interface SpeechTask {
  text: string
  /** Seconds of silence that end the recording; 0 for none. */
  silence: number
}

/** What an engine makes of a recording. One counts to 5, the other to 100: here all marks go up to 100. */
export interface Rating {
  /** Missing when there was nothing to rate. */
  score?: number
  ratings: Record<'fluency' | 'integrity' | 'pronunciation', number>
  /** The words of a text, or the sounds of a word. */
  details?: (WordDetail | SoundDetail)[]
  /** The engine has heard nobody. */
  isSilent?: boolean
  recording: Partial<Pick<OralAnswer, 'AudioPath' | 'RecordAudioResourceUUId'>>
  /** The engine's raw result, for engines where the server keeps it. */
  original?: string
}

export interface SpeechEngine {
  /** Without an engine, or a server in its place, nobody rates what the pupil would say. */
  canRate(): boolean
  isInShell(): boolean
  /**
   * Settles once, when the microphone is free again. Aborting ends it without a rating. `begins` is told when
   * the engine hears the pupil.
   */
  start(task: SpeechTask, signal: AbortSignal, begins: () => void): Promise<Rating>
  /** The rating still comes. */
  stop(): Promise<void>
  /** What the pupil is told when there is no rating. */
  explain(error: SpeechError): string
}

/** Timeout in milliseconds: an engine may not even answer when it is cancelled. */
const CANCEL_LIMIT = 3000

type Engine<Rated> = Pick<typeof ise, 'start' | 'cancel'> & { rating(): Promise<Rated> }

function record<Rated>(engine: Engine<Rated>, text: string, signal: AbortSignal, begins: () => void) {
  return new Promise<Rated>((resolve, reject) => {
    async function cancel() {
      await Promise.race([engine.cancel().catch(() => {}), promiseTimeout(CANCEL_LIMIT)])
      reject(new Error('Cancelled'))
    }
    async function run() {
      await engine.start({ text })
      begins()
      return engine.rating()
    }
    if (signal.aborted) return reject(new Error('Cancelled'))
    signal.addEventListener('abort', cancel)
    run()
      .finally(() => signal.removeEventListener('abort', cancel))
      // After an abort the promise settles when the engine has been cancelled.
      .then(
        rated => signal.aborted || resolve(rated),
        error => signal.aborted || reject(error),
      )
  })
}

const SILENCE = [28673, 28680]

function wordsOf({ sentences = [] }: IseResult['result']): WordDetail[] {
  return sentences.flatMap(sentence =>
    sentence.words
      .filter(
        ({ content, dp_message }) =>
          [0, 16].includes(dp_message) &&
          sentence.content.includes(content) &&
          !['sil', 'fil'].includes(content),
      )
      .map(({ content, global_index, total_score }) => ({
        Word: content,
        WordOrder: global_index,
        Score: total_score,
      })),
  )
}

function ratingOfReading(answer: IseResult): Rating {
  const { path, result } = answer
  const score = result?.total_score ?? undefined
  const { fluency_score = 0, integrity_score = 0, standard_score = 0 } = result ?? {}
  return {
    score: result?.is_rejected ? 0 : score && score * 20,
    ratings: {
      fluency: fluency_score * 20,
      integrity: integrity_score * 20,
      pronunciation: standard_score * 20,
    },
    details: result && wordsOf(result),
    isSilent: SILENCE.includes(result?.except_info),
    recording: {
      AudioPath: path,
      RecordAudioResourceUUId: fileNameOf(path)
        .toLowerCase()
        .replace(/\.wav$/, ''),
    },
    original: JSON.stringify(answer),
  }
}

/** Rates words, sentences and passages that are read aloud. */
export const reading = (category: 'read_sentence' | 'read_chapter'): SpeechEngine => ({
  canRate: () => canRate(ise),
  isInShell: () => isInShell(ise),
  async start({ text, silence }, signal, begins) {
    const settings = {
      ISE_CATEGORY: category,
      VAD_ENABLE: String(silence > 0),
      ...(silence > 0 && { VAD_EOS: String(silence * 1000) }),
      plev: '0',
    }
    for (const [key, parameter] of Object.entries(settings)) await ise.setParameter({ key, parameter })
    return ratingOfReading(await record(ise, text, signal, begins))
  },
  stop: () => ise.stop(),
  explain: ({ code, message }) => `${message} 错误码:[${code}]`,
})

function ratingOfSpeech({ url, result }: UnisoundResult): Rating {
  const [line] = result?.lines ?? []
  const { fluency = 0, integrity = 0, pronunciation = 0 } = line ?? {}
  // A word's sounds are there when the second word has some.
  const sounds = line?.words?.[1]?.subwords && result.lines.flatMap(({ words }) => words)
  return {
    score: result?.score ?? undefined,
    ratings: { fluency, integrity, pronunciation },
    details: sounds?.flatMap(({ subwords = [] }) => subwords).filter(({ subtext }) => subtext !== 'sil'),
    recording: { RecordAudioResourceUUId: url },
  }
}

let isWarm = !isInShell(unisound)

/** A shell's first recording after the start of the app would fail: a short one is made and dropped before it. */
async function warmUp() {
  isWarm = true
  unisound.start({ text: 'hotfix' }).catch(() => {})
  await unisound.cancel().catch(() => {})
}

/** Rates what is said freely, and with the service "G" the single sounds of a word. */
export const speaking = (service?: 'G'): SpeechEngine => ({
  canRate: () => canRate(unisound),
  isInShell: () => isInShell(unisound),
  async start({ text, silence }, signal, begins) {
    await unisound.setConnectTimeout({ milliseconds: 10_000 })
    // Pupils share devices: each recording says whose it is.
    await unisound.setUid({ uid: root.user?.username ?? '' }).catch(() => {})
    if (!isWarm) await warmUp()
    if (service) await unisound.setServiceType({ type: service })
    await unisound.setVadEnable({ on: silence > 0 })
    if (silence > 0) await unisound.setVadAfterMs({ value: silence })
    return ratingOfSpeech(await record(unisound, text, signal, begins))
  },
  stop: () => unisound.stop(),
  explain: ({ code }) => `请检查录音权限,或重做本题,错误码：[${code}]`,
})
