import { root } from '@/core/appState'
import { type IseResult, ise, type SpeechError, type UnisoundResult, unisound } from '@/platform/speech'
import type { OralAnswer, SoundDetail, WordDetail } from './records'

export interface SpeechTask {
  text: string
  /** Seconds of silence that end the recording; 0 for none. */
  silence: number
}

/** What an engine makes of a recording. All marks go up to 100. */
export interface Rating {
  /** Missing when there was nothing to rate. */
  score?: number
  ratings: Record<'fluency' | 'integrity' | 'pronunciation', number>
  /** The words of a text, or the sounds of a word. */
  details?: (WordDetail | SoundDetail)[]
  /** The engine has heard nobody. */
  isSilent?: boolean
  recording: Partial<Pick<OralAnswer, 'AudioPath' | 'RecordAudioResourceUUId'>>
  /** The engine's own words, for engines whose records the server keeps. */
  original?: string
}

export interface SpeechEngine {
  /** Settles once, when the microphone is free again. Aborting ends it without a rating. */
  start(task: SpeechTask, signal: AbortSignal): Promise<Rating>
  /** The rating still comes. */
  stop(): Promise<void>
  /** What the pupil is told when there is no rating. */
  explain(error: SpeechError): string
}

/** An engine may not even answer when it is called off. */
const CANCEL_LIMIT = 3000

function untilAborted<Result>(
  signal: AbortSignal,
  begin: () => Promise<Result>,
  cancel: () => Promise<void>,
) {
  signal.throwIfAborted()
  return new Promise<Result>((resolve, reject) => {
    const end = () => signal.removeEventListener('abort', abort)
    async function abort() {
      const limit = new Promise(over => setTimeout(over, CANCEL_LIMIT))
      await Promise.race([cancel().catch(() => {}), limit])
      reject(signal.reason)
    }
    signal.addEventListener('abort', abort)
    begin()
      .finally(end)
      // Once it is called off, only the end of the cancelling counts.
      .then(
        result => signal.aborted || resolve(result),
        error => signal.aborted || reject(error),
      )
  })
}

const SILENCE = [28673, 28680]
const fileName = (path: string) => path.slice(path.lastIndexOf('/') + 1)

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
      RecordAudioResourceUUId: fileName(path)
        .toLowerCase()
        .replace(/\.wav$/, ''),
    },
    original: JSON.stringify(answer),
  }
}

/** Rates words, sentences and passages that are read aloud. */
export const reading = (category: 'read_sentence' | 'read_chapter'): SpeechEngine => ({
  async start({ text, silence }, signal) {
    const settings = {
      ISE_CATEGORY: category,
      VAD_ENABLE: String(silence > 0),
      ...(silence > 0 && { VAD_EOS: String(silence * 1000) }),
      plev: '0',
    }
    for (const [key, parameter] of Object.entries(settings)) await ise.setParameter({ key, parameter })
    return ratingOfReading(await untilAborted(signal, () => ise.startListening({ text }), ise.cancel))
  },
  stop: () => ise.stopListening(),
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

let isWarm = false

/** The first recording after the start of the app would fail: a short one is made and dropped before it. */
async function warmUp() {
  await unisound.setConnectTimeout({ milliseconds: 10_000 })
  try {
    await unisound.setUid({ uid: root.user?.username ?? '' })
  } catch {
    return
  }
  unisound.start({ text: 'hotfix' }).catch(() => {})
  isWarm = true
  await unisound.cancel().catch(() => {})
}

/** Rates what is said freely, and with the service "G" the single sounds of a word. */
export const speaking = (service?: 'G'): SpeechEngine => ({
  async start({ text, silence }, signal) {
    if (!isWarm) await warmUp()
    if (service) await unisound.setServiceType({ type: service })
    await unisound.setVadEnable({ on: silence > 0 })
    if (silence > 0) await unisound.setVadAfterMs({ value: silence })
    return ratingOfSpeech(await untilAborted(signal, () => unisound.start({ text }), unisound.cancel))
  },
  stop: () => unisound.stop(),
  explain: ({ code }) => `请检查录音权限,或重做本题,错误码：[${code}]`,
})
