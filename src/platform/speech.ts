import { Capacitor, registerPlugin } from '@capacitor/core'
import { rootConfig } from '@/core/config'
import { iseWeb, unisoundWeb } from './speechWeb'

export { REFUSED } from './speechWeb'

/** Why a recording was not rated: `code` is the engine's own number as text, or one of the words below. */
export interface SpeechError {
  code: string
  message: string
}

/** Errors of our own, not of the engine: their messages are written for the pupil. */
export const OWN_FAULTS = ['interrupted', 'timeout']

interface Engine<Rated> {
  /** Asks for the microphone if need be, and resolves when the recording has begun. Rejects with a `SpeechError`. */
  start(task: { text: string }): Promise<void>
  /** Resolves after the end of speech, or after `stop`. Rejects with a `SpeechError`. */
  rating(): Promise<Rated>
  stop(): Promise<void>
  /** Settles when the microphone is free. No rating comes. */
  cancel(): Promise<void>
}

/** Rates read-aloud words, sentences and passages (scores 0 to 5). */
export interface IseEngine extends Engine<IseResult> {
  /** Holds for the next `start` only. */
  setParameter(setting: { key: string; parameter: string }): Promise<void>
}

export interface IseResult {
  /** Where the recording lies among the device's files, with the ending ".wav". */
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
export interface UnisoundEngine extends Engine<UnisoundResult> {
  setConnectTimeout(setting: { milliseconds: number }): Promise<void>
  setUid(setting: { uid: string }): Promise<void>
  /** These three hold for the next `start` only. */
  setServiceType(setting: { type: 'G' }): Promise<void>
  setVadEnable(setting: { on: boolean }): Promise<void>
  setVadAfterMs(setting: { value: number }): Promise<void>
}

export interface UnisoundResult {
  /** The address to play the recording from. */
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

/** A shell may bring engines of its own. Without them the page records, and a server rates. */
const engineOf = <Own>(name: string, ofPage: Own) =>
  Capacitor.isPluginAvailable(name) ? registerPlugin<Own>(name) : ofPage

export const ise = engineOf<IseEngine>('IseEngine', iseWeb)
export const unisound = engineOf<UnisoundEngine>('UnisoundEngine', unisoundWeb)

export const isInShell = (engine: IseEngine | UnisoundEngine) => engine !== iseWeb && engine !== unisoundWeb

/** Marks are never made up: without an engine and without a server there are none. */
export const canRate = (engine: IseEngine | UnisoundEngine) =>
  isInShell(engine) || Boolean(rootConfig.speechRatingUrl)
