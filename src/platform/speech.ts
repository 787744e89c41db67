/** The engines answer by callback; either callback may be left out. */
type Callback<T = unknown> = ((value: T) => void) | null

/** Rates read-aloud words, sentences and passages (scores 0 to 5). */
export interface IseEngine {
  /** Holds for the next `startListening`. */
  setParameter(ok: Callback, fail: Callback, setting: { key: string; parameter: string }): void
  /** Exactly one of the two callbacks is called for each start. */
  startListening(ok: Callback<IseResult>, fail: Callback<IseError>, referenceText: string): void
  /** The rating then arrives through the callbacks of `startListening`. */
  stopListening(ok: Callback, fail: Callback, none: []): void
  /** No rating arrives: only these callbacks answer. */
  cancel(ok: Callback, fail: Callback, none: []): void
}

export interface IseResult {
  /** The recording's absolute path without a scheme, ending in ".wav". */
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

export interface IseError {
  errorCode: number | string
  errorDesc: string
}

/** Rates free answers, dialogues and single sounds (scores 0 to 100). */
export interface UnisoundEngine {
  setConnectTimeout(ok: Callback, fail: Callback, milliseconds: number): void
  setUid(ok: Callback, fail: Callback, uid: string): void
  setServiceType(ok: Callback, fail: Callback, type: 'G'): void
  setVadEnable(ok: Callback, fail: Callback, on: boolean): void
  setVadAfterMs(ok: Callback, fail: Callback, value: number): void
  /** Exactly one of the two callbacks is called for each start. */
  start(ok: Callback<UnisoundResult>, error: Callback<UnisoundError | string>, referenceText: string): void
  /** The rating then arrives through the callbacks of `start`. */
  stop(ok: Callback, fail: Callback): void
  /** The error callback of `start` then gets the text "oraleval canceled.". */
  cancel(ok: Callback, fail: Callback): void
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

export interface UnisoundError {
  errno?: number
  code?: number
}
