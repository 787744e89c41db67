import { timeFilter } from '../times'
import type { ReadingLevel } from './readingService'

/** The carousel starts at the last open level. */
export function startAt(levels: ReadingLevel[]) {
  const locked = levels.findIndex(({ isUnlocked }) => !isUnlocked)
  return Math.max(0, (locked < 0 ? levels.length : locked) - 1)
}

export interface Step {
  name: string
  path: string
  /** The steps before it are done. */
  isReady: boolean
  mayOpen: boolean
  isDone: boolean
  result: string
}

/** What the pupil does next: a new step, or the first of a level that may be played once more. */
export const nextOf = (steps: Step[]) =>
  steps.find(({ isDone, mayOpen }) => mayOpen && !isDone) ?? steps.find(({ mayOpen }) => mayOpen)

/** The three steps of a level, in their order. */
export function stepsOf(level: ReadingLevel): Step[] {
  const { wordCard, articleCorrectPercent: percent, vocabularyTimeCost: seconds } = level
  return [
    {
      name: '词汇卡片',
      path: 'pages/selfStudy/reading/wordCardTemplate',
      isReady: level.isUnlocked,
      mayOpen: level.isWordCardAllowPlay,
      isDone: wordCard,
      result: wordCard ? '已完成' : '',
    },
    {
      name: '文章练习',
      path: 'pages/selfStudy/reading/articleExamTemplate',
      isReady: wordCard,
      mayOpen: wordCard && level.isArticleAllowPlay,
      isDone: percent != null,
      result: percent == null ? '' : `${percent}%`,
    },
    {
      name: '词汇练习',
      path: 'pages/selfStudy/reading/vocExamTemplate',
      isReady: percent != null,
      mayOpen: percent != null && level.isWordPracticeAllowPlay,
      isDone: seconds != null,
      result: timeFilter((seconds ?? 0) * 1000),
    },
  ]
}
