import { root } from '@/core/appState'
import { keep, readRecord } from '@/core/storedRecord'
import { isUnsaved, savedText, setAnswer } from './answers'
import type { SubmitData, SubmitGroup, SubmitQuestion } from './records'

/** An answer, and what the server had in its place. Null stands for answers that the server has. */
type KeptAnswer = { answer: SubmitQuestion; saved?: string } | null
type Kept = Omit<SubmitGroup, 'Questions'> & { Questions: KeptAnswer[] }

/** It names the pupil: whoever signs out finds the answers at the next sign-in, and nobody else does. */
const keyOf = (record: string) => `unsaved ${record}`

const groupsOf = ({ QuestionCategorys }: SubmitData) =>
  QuestionCategorys.flatMap(({ QuestionGroups }) => QuestionGroups)

/** A phone may end the app before there is a network again: what the server lacks is kept on the device. */
export function keepUnsaved(record: string, submitData: SubmitData) {
  if (!root.user) return
  const kept: Record<number, Kept> = {}
  for (const [index, group] of groupsOf(submitData).entries()) {
    const Questions = group.Questions.map(answer =>
      isUnsaved(answer) ? { answer, saved: savedText(answer) } : null,
    )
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
    // Another device may have gone on, and the teacher may have changed the test.
    const isSame = Questions.every((kept, place) => {
      const mine = group.Questions[place]
      return !kept || (kept.answer.QuestionId === mine?.QuestionId && kept.saved === savedText(mine))
    })
    if (!Questions.length || group.FeedbackViewed || !isSame) continue
    Object.assign(group, results)
    for (const [place, kept] of Questions.entries()) {
      const mine = group.Questions[place]
      if (kept) setAnswer(mine, mine, { ...kept.answer, correct: kept.answer.IsQuestionCorrect === 1 })
    }
  }
}
