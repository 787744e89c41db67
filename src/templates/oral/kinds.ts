import type { Component } from 'vue'
import { GroupType } from '../player/records'
import { reading, type SpeechEngine, speaking } from './engines'
import GroupText from './GroupText.vue'
import GuessText from './GuessText.vue'
import ReadText from './ReadText.vue'
import SceneText from './SceneText.vue'
import SoundText from './SoundText.vue'
import TopicText from './TopicText.vue'
import WordText from './WordText.vue'

const { round, min, sqrt } = Math

/** Lifts the marks in the middle, so that effort is seen; very low ones stay. */
const lifted = (mark: number, by = 0) => (mark <= 20 ? round(mark) : min(100, round(10 * sqrt(mark + by))))

/** What is special about a kind of speaking. */
export interface Kind {
  /** Shows what it is about, and how it went. */
  component: Component
  engine: SpeechEngine
  scoreOf(mark: number): number
  /** The recording of a question is played before the pupil's turn: that of the group, or one for each turn. */
  listens?: 'once' | 'eachTime'
  /** One recording belongs to all of a group; otherwise each question has its own. */
  sharesSound?: boolean
  /** The pupil first looks at the pictures, as long as he or she likes. */
  looksFirst?: boolean
  /** All its questions are answered in one go and make one score. */
  isGroup?: boolean
  /** Groups that follow one another have a card of their own each. */
  standsAlone?: boolean
  /** Seconds to get ready, from what the server says. */
  readyTime(seconds: number | null | undefined): number
  /** Seconds to speak, when the server names none. */
  recordTime: number
  /** Whoever says nothing is told so. */
  tellsSilence?: boolean
  /** A test that is taken up again goes on at its question; all else needs its instructions again. */
  goesOn?: boolean
  /** The engine tells how each word or each sound was spoken. */
  hasDetails?: boolean
  /** What its card says when the server has no words for it. */
  card?: { title: string; text: string }
}

const single = { readyTime: (seconds?: number | null) => seconds ?? 1, recordTime: 11 }

const group = {
  component: GroupText,
  engine: speaking(),
  scoreOf: lifted,
  isGroup: true,
  readyTime: (seconds?: number | null) => (seconds === 0 ? 1 : (seconds ?? 0)),
  recordTime: 10,
}

/** In the order in which the pupil meets them. */
export const KINDS: Map<number, Kind> = new Map<number, Kind>([
  [
    GroupType.WordRead,
    {
      ...single,
      component: WordText,
      goesOn: true,
      engine: reading('read_sentence'),
      scoreOf: lifted,
      listens: 'once',
      tellsSilence: true,
      card: { title: '口语（单词跟读）', text: '请读出下面的单词。' },
    },
  ],
  [
    GroupType.GuessRead,
    {
      ...single,
      component: GuessText,
      goesOn: true,
      engine: reading('read_sentence'),
      scoreOf: lifted,
      tellsSilence: true,
      card: { title: '口语（猜词游戏）', text: '请根据提示，在规定时间内读出正确的单词。' },
    },
  ],
  [
    GroupType.oralSound,
    {
      ...single,
      component: SoundText,
      goesOn: true,
      hasDetails: true,
      engine: speaking('G'),
      scoreOf: lifted,
    },
  ],
  [
    GroupType.SentenceRead,
    {
      ...single,
      component: ReadText,
      hasDetails: true,
      goesOn: true,
      engine: reading('read_sentence'),
      scoreOf: round,
      listens: 'once',
      standsAlone: true,
      card: {
        title: '句子朗读',
        text: '下面你将看到一组句子，听一遍录音后，请清楚响亮地朗读你所看到的句子，并注意语速适中。',
      },
    },
  ],
  [
    GroupType.PassageRead,
    {
      ...single,
      component: ReadText,
      hasDetails: true,
      engine: reading('read_chapter'),
      scoreOf: round,
      listens: 'once',
      sharesSound: true,
    },
  ],
  [
    GroupType.Composition,
    {
      ...single,
      component: TopicText,
      engine: speaking(),
      scoreOf: mark => lifted(mark, 20),
      listens: 'once',
    },
  ],
  [GroupType.AnyConversation, { ...group, listens: 'once', sharesSound: true }],
  [
    GroupType.SceneConversation,
    {
      ...group,
      component: SceneText,
      listens: 'eachTime',
      standsAlone: true,
      readyTime: seconds => seconds ?? 0,
    },
  ],
  [GroupType.oralPictures, { ...group, sharesSound: true, looksFirst: true }],
])

export const kindOf = (type: number): Kind => KINDS.get(Math.abs(type)) as Kind
