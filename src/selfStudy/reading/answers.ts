import type { Question } from '@/common-components/questions/records'

/** For each question the place of the chosen option; null while it has none. */
export type Chosen = (number | null)[]

/** A question without a right option is never answered right. */
export const isRight = ({ Options }: Question, chosen: number | null) =>
  chosen !== null && chosen === Options.findIndex(option => option.IsOptionCorrect)

export const percentOf = (questions: Question[], chosen: Chosen) =>
  Math.round(
    (100 * questions.filter((question, index) => isRight(question, chosen[index])).length) / questions.length,
  )

/** The numbers of the questions that are still open. */
export const openNumbers = (chosen: Chosen) =>
  chosen.flatMap((option, index) => (option === null ? [index + 1] : []))
