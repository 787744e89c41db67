import { GroupType } from '../player/records'
import { reading, type SpeechEngine, speaking } from './engines'
import type { OralAnswer } from './records'

const { round, min, sqrt } = Math

/** Lifts the marks in the middle, so that effort is seen; very low ones stay. */
const lifted = (mark: number, by = 0) => (mark <= 20 ? round(mark) : min(100, round(10 * sqrt(mark + by))))

/** What is special about a kind of speaking. */
export interface Kind {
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
  /** What doing it again takes back beside the score. */
  takenBack?: Partial<OralAnswer>
  /** What its card says when the server has no words for it. */
  card?: { title: string; text: string }
}

const EMPTY = { fluency: '', integrity: '', pronunciation: '' }
const TAKEN_BACK = { fluency: -1, integrity: -1, pronunciation: -1 }

const single = { readyTime: (seconds?: number | null) => seconds ?? 1, recordTime: 11 }

const group = {
  engine: speaking(),
  scoreOf: lifted,
  isGroup: true,
  readyTime: (seconds?: number | null) => (seconds === 0 ? 1 : (seconds ?? 0)),
  recordTime: 10,
  takenBack: { EvaluationResults: TAKEN_BACK },
}

/** In the order in which the pupil meets them. */
export const KINDS = new Map<number, Kind>([
  [
    GroupType.WordRead,
    {
      ...single,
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
      engine: reading('read_sentence'),
      scoreOf: lifted,
      tellsSilence: true,
      card: { title: '口语（猜词游戏）', text: '请根据提示，在规定时间内读出正确的单词。' },
    },
  ],
  [GroupType.oralSound, { ...single, engine: speaking('G'), scoreOf: lifted }],
  [
    GroupType.SentenceRead,
    {
      ...single,
      engine: reading('read_sentence'),
      scoreOf: round,
      listens: 'once',
      standsAlone: true,
      takenBack: { OralSentenceResponse: [] },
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
      engine: reading('read_chapter'),
      scoreOf: round,
      listens: 'once',
      sharesSound: true,
      takenBack: { OralSentenceResponse: [], EvaluationResults: EMPTY },
    },
  ],
  [
    GroupType.Composition,
    {
      ...single,
      engine: speaking(),
      scoreOf: mark => lifted(mark, 20),
      listens: 'once',
      takenBack: { OralSentenceResponse: [], EvaluationResults: EMPTY },
    },
  ],
  [GroupType.AnyConversation, { ...group, listens: 'once', sharesSound: true }],
  [
    GroupType.SceneConversation,
    { ...group, listens: 'eachTime', standsAlone: true, readyTime: seconds => seconds ?? 0, recordTime: 1 },
  ],
  [GroupType.oralPictures, { ...group, sharesSound: true, looksFirst: true }],
])

export const kindOf = (type: number) => KINDS.get(Math.abs(type)) as Kind
