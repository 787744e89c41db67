import { shallowRef, watchEffect } from 'vue'
import {
  type Mark,
  markOfFinished,
  marksOfFinished,
  partsOnSheet,
  type RingCategory,
  ringsOf,
} from '@/common-components/questionRings/rings'
import { answerStyleFilter } from '../filters'
import { usePlayer } from './player'
import type { SubmitGroup, SubmitQuestion } from './records'

/** The questions of the test as the answer sheet shows them, and the marks that its legend explains. */
export function useSheetPlaces() {
  const { submitData, item, isReview, sheet, dealData, activeGroup } = usePlayer()
  const isWithheld = Boolean(item.releaseAnswerAtFinish)

  function marksToExplain(): Mark[] {
    if (!isReview) return item.homeworkType === 'OCR' ? [] : ['blank', 'complete']
    return marksOfFinished(isWithheld)
  }

  function markOf(group: SubmitGroup, question: SubmitQuestion): Mark {
    if (!isReview) {
      const state = { feedbackView: group.FeedbackViewed, submitData, groupType: group.GroupType }
      return answerStyleFilter(question, state)
    }
    return markOfFinished(group.GroupType, {
      isRight: question.IsQuestionCorrect === 1,
      isWithheld,
      isWritingMarked: submitData.WritingScore != null,
    })
  }

  const categories = shallowRef<RingCategory[]>([])
  watchEffect(() => {
    // A long test has many places, and nobody sees them change while the sheet is closed.
    if (!sheet.isOpen) return
    categories.value = ringsOf(submitData.QuestionCategorys, {
      markOf,
      parts: partsOnSheet,
      current: activeGroup().BeginQuestionNumber + dealData.questionActiveIndex,
    })
  })

  return { categories, legend: marksToExplain() }
}
