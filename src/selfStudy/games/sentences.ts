import type { TimedGame } from '../levels/timedLevel'

export interface Chip {
  optionId: number
  optionText: string
  /** Its place in the right translation. */
  sortOrder: number
}

export interface Sentence {
  questionText: string
  questionOptions: Chip[]
}

export interface SentenceGame extends TimedGame {
  /** On the screen. */
  vocConnectDealData?: Sentence
  answerData: TimedGame['answerData'] & {
    /** The chips in the order in which they were placed. */
    answerSelf: Chip[]
  }
  /** What comes after this one. */
  matchingSentenceQuestionList: Sentence[]
}

const inOrder = (chips: Chip[]) => [...chips].sort((one, other) => one.sortOrder - other.sortOrder)

/** Two chips with the same text may stand in each other's places. */
export function judge(placed: Chip[]) {
  const right = inOrder(placed)
  return {
    isCorrect: placed.every(({ optionText }, place) => optionText === right[place].optionText),
    translation: right.map(({ optionText }) => optionText).join(' '),
  }
}

/** A finished game can't be continued. */
export function playable(kept: SentenceGame) {
  const { questionCorrectCount, questionTotalCount } = kept.answerData
  const isOver = !kept.vocConnectDealData?.questionOptions || questionCorrectCount >= questionTotalCount
  return isOver ? undefined : kept
}
