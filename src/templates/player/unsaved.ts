import { root } from '@/core/appState'
import { keep, readRecord } from '@/core/storedRecord'
import { isUnsaved, setAnswer } from './answers'
import type { SubmitData, SubmitGroup, SubmitQuestion } from './records'

/** Null stands for answers that the server has. */
type Kept = Omit<SubmitGroup, 'Questions'> & { Questions: (SubmitQuestion | null)[] }

/** It names the pupil: whoever signs out finds the answers at the next sign-in, and nobody else does. */
const keyOf = (record: string) => `unsaved ${record}`

const groupsOf = ({ QuestionCategorys }: SubmitData) =>
  QuestionCategorys.flatMap(({ QuestionGroups }) => QuestionGroups)

/** A phone may end the app before there is a network again: what the server lacks is kept on the device. */
export function keepUnsaved(record: string, submitData: SubmitData) {
  if (!root.user) return
  const kept: Record<number, Kept> = {}
  for (const [index, group] of groupsOf(submitData).entries()) {
    const Questions = group.Questions.map(answer => (isUnsaved(answer) ? answer : null))
    if (Questions.some(Boolean)) kept[index] = { ...group, Questions }
  }
  if (Object.keys(kept).length) keep(keyOf(record), JSON.stringify(kept))
  else localStorage.removeItem(keyOf(record))
}

/** Answers the test as an earlier visit has. The server still has to hear of it. */
export function takeUpUnsaved(record: string, submitData: SubmitData) {
  const kept = readRecord<Record<number, Kept>>(keyOf(record))
  for (const [index, group] of groupsOf(submitData).entries()) {
    const { Questions = [], ...results } = kept[index] ?? {}
    // Another device may have looked at the right answers, and the teacher may have changed the test.
    const isOpen = !group.FeedbackViewed
    const isSame = Questions.every(
      (answer, place) => !answer || answer.QuestionId === group.Questions[place]?.QuestionId,
    )
    if (!Questions.length || !isOpen || !isSame) continue
    Object.assign(group, results)
    for (const [place, answer] of Questions.entries()) {
      const mine = group.Questions[place]
      if (answer) setAnswer(mine, mine, { ...answer, correct: answer.IsQuestionCorrect === 1 })
    }
  }
}
