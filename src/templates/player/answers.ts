import { toRaw } from 'vue'
import type { Question, SubmitQuestion } from './records'

const revisions = new WeakMap<SubmitQuestion, number>()
const revisionOf = (answer: SubmitQuestion) => revisions.get(toRaw(answer)) ?? 0

export type AnswerEdit = Partial<Pick<SubmitQuestion, 'UserResponse' | 'BlankAnswers'>> & { correct: boolean }

/** The one way to answer a question: payload, mark and change flag always agree. */
export function setAnswer(question: Question, answer: SubmitQuestion, { correct, ...edit }: AnswerEdit) {
  Object.assign(answer, edit)
  answer.IsQuestionCorrect = question.IsQuestionCorrect = correct ? 1 : 0
  answer.isChange = true
  revisions.set(toRaw(answer), revisionOf(answer) + 1)
}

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
