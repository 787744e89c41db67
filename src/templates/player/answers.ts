import { toRaw } from 'vue'
import type { Question, SubmitQuestion } from './records'

const revisions = new WeakMap<SubmitQuestion, number>()
const revisionOf = (answer: SubmitQuestion) => revisions.get(toRaw(answer)) ?? 0

/** Since the test was opened, on this device. */
export const isAnsweredHere = (answer: SubmitQuestion) => revisionOf(answer) > 0

const savedRevisions = new WeakMap<SubmitQuestion, number>()

/** The server lacks what was answered here. */
export const isUnsaved = (answer: SubmitQuestion) =>
  revisionOf(answer) > (savedRevisions.get(toRaw(answer)) ?? 0)

/** A test that is taken up again lists a choice twice, and one that is saved does not. */
const textOf = ({ UserResponse = [], BlankAnswers = [], OralScore }: SubmitQuestion) =>
  [...new Set([...UserResponse, ...BlankAnswers, OralScore ?? ''].map(String))].filter(Boolean).join()

const savedTexts = new WeakMap<SubmitQuestion, string>()

/** What the server has of this answer, as far as this device knows. */
export const savedText = (answer: SubmitQuestion) => savedTexts.get(toRaw(answer))

/** Call before a save; the returned function says that the server has these answers, as they were then. */
export function rememberSaved(answers: SubmitQuestion[]) {
  const sent = answers.map(answer => [revisionOf(answer), textOf(answer)] as const)
  return () => {
    for (const [index, answer] of answers.entries()) {
      const [revision, text] = sent[index]
      savedRevisions.set(toRaw(answer), revision)
      savedTexts.set(toRaw(answer), text)
    }
  }
}

/** Call before a request; the returned function tells which answers have changed since. */
export function changesOf(answers: SubmitQuestion[]) {
  const former = new Map(answers.map(answer => [toRaw(answer), revisionOf(answer)]))
  return (answer: SubmitQuestion) => revisionOf(answer) !== former.get(toRaw(answer))
}

type Kept = 'isChange' | 'IsQuestionCorrect'
export type AnswerEdit = Partial<Omit<SubmitQuestion, Kept>> & { correct: boolean }

/** The one way to answer a question: payload, mark and change flag always agree. */
export function setAnswer(
  question: Pick<Question, 'IsQuestionCorrect'>,
  answer: SubmitQuestion,
  { correct, ...edit }: AnswerEdit,
) {
  // Some subjects have the same list in both fields.
  const isTraced = answer.traceBlankAnswers === answer.BlankAnswers
  Object.assign(answer, edit)
  if (isTraced) answer.traceBlankAnswers = answer.BlankAnswers
  answer.IsQuestionCorrect = question.IsQuestionCorrect = correct ? 1 : 0
  answer.isChange = true
  revisions.set(toRaw(answer), revisionOf(answer) + 1)
}

/** Whether there is anything to hand in. What is spoken counts once it has points, were it none. */
export const isAnswered = ({
  UserResponse = [],
  BlankAnswers = [],
  OralScore,
}: Pick<Partial<SubmitQuestion>, 'UserResponse' | 'BlankAnswers' | 'OralScore'>) =>
  OralScore === undefined
    ? [...UserResponse, ...BlankAnswers].some(answer => answer !== '')
    : Number(OralScore) >= 0

/** What stands in the blanks of a question. One that was never touched is empty. */
export const textsOf = ({ Options }: Question, { BlankAnswers }: SubmitQuestion) =>
  Array.from({ length: Math.max(Options.length, BlankAnswers.length) }, (_, blank) =>
    String(BlankAnswers[blank] ?? ''),
  )

/**
 * Call before a save; the returned function takes the change flags off once it has succeeded, but leaves
 * those of answers that changed meanwhile.
 */
export function rememberChanges(answers: SubmitQuestion[]) {
  const sent = answers.map(revisionOf)
  return () => {
    answers.forEach((answer, index) => {
      if (revisionOf(answer) === sent[index]) answer.isChange = false
    })
  }
}
