import { registerPlugin } from '@capacitor/core'

/**
 * Why a recording was not rated: `code` is the engine's own number as text. It is "UNIMPLEMENTED" where there
 * is no engine.
 */
export interface SpeechError {
  code: string
  message: string
}

/** Rates read-aloud words, sentences and passages (scores 0 to 5). */
export interface IseEngine {
  /** Holds for the next `startListening`. */
  setParameter(setting: { key: string; parameter: string }): Promise<void>
  /**
   * Records until the engine hears no more or `stopListening` comes, then rates. Rejects with a `SpeechError`;
   * after `cancel` it never settles.
   */
  startListening(task: { text: string }): Promise<IseResult>
  stopListening(): Promise<void>
  /** Settles when the microphone is free. */
  cancel(): Promise<void>
}

export interface IseResult {
  /** Where the recording lies among the device's files; no scheme, but the ending ".wav". */
  path: string
  result: {
    total_score?: number
    is_rejected: boolean
    except_info: number
    fluency_score?: number
    integrity_score?: number
    standard_score?: number
    sentences?: {
      content: string
      words: { content: string; global_index: number; total_score: number; dp_message: number }[]
    }[]
  }
}

/** Rates free answers, dialogues and single sounds (scores 0 to 100). */
export interface UnisoundEngine {
  setConnectTimeout(setting: { milliseconds: number }): Promise<void>
  setUid(setting: { uid: string }): Promise<void>
  setServiceType(setting: { type: 'G' }): Promise<void>
  setVadEnable(setting: { on: boolean }): Promise<void>
  setVadAfterMs(setting: { value: number }): Promise<void>
  /**
   * Records until the engine hears no more or `stop` comes, then rates. Rejects with a `SpeechError`; after
   * `cancel` its message is `UNISOUND_CANCELED`.
   */
  start(task: { text: string }): Promise<UnisoundResult>
  stop(): Promise<void>
  /** Settles when the microphone is free. */
  cancel(): Promise<void>
}

export interface UnisoundResult {
  /** Where the recording is kept; played from there. */
  url: string
  result: {
    score?: number
    lines: {
      fluency: number
      integrity: number
      pronunciation: number
      words: { subwords?: { subtext: string; score: number }[] }[]
    }[]
  }
}

export const UNISOUND_CANCELED = 'oraleval canceled.'

export const ise = registerPlugin<IseEngine>('IseEngine', {
  web: () => import('./speechWeb').then(({ iseWeb }) => iseWeb),
})

export const unisound = registerPlugin<UnisoundEngine>('UnisoundEngine', {
  web: () => import('./speechWeb').then(({ unisoundWeb }) => unisoundWeb),
})
