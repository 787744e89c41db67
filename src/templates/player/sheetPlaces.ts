import { shallowRef, watchEffect } from 'vue'
import { answerStyleFilter } from '../filters'
import type { Position } from './builders'
import { usePlayer } from './player'
import { GroupType, type QuestionCategory, type SubmitGroup, type SubmitQuestion } from './records'

/** How a question stands; each is also the class of its look. */
export const MARKS = {
  blank: '未答',
  complete: '已答',
  correct: '正确',
  wrong: '错误',
  yellow: '已完成',
  approved: '已批',
  pendingApproval: '待批',
}
type Mark = keyof typeof MARKS

/** One question on the answer sheet. */
interface Place {
  position: Position
  number: number
  mark: Mark
  isCurrent: boolean
  /** Stands above the first question of its type. */
  heading?: string
  /** A line behind it parts its group from the next. */
  hasLine: boolean
}

const PARTED_FROM_NEXT: number[] = [
  GroupType.reading,
  GroupType.video,
  GroupType.SentenceRead,
  GroupType.audioSimpleBlank,
  GroupType.audioSimpleChoice,
  GroupType.audioComplexChoice,
  GroupType.audioComplexBlank,
  GroupType.localFibArticle,
  GroupType.localChoiceArticle,
]

function hasLineBehind({ GroupType: type }: SubmitGroup, next?: SubmitGroup) {
  if (!next) return false
  const beforeArticle =
    next.GroupType === GroupType.localFibArticle || next.GroupType === GroupType.localChoiceArticle
  return PARTED_FROM_NEXT.includes(type) || (type === GroupType.vocabulary && beforeArticle)
}

/** The questions of the test as the answer sheet shows them, and the marks that its legend explains. */
export function useSheetPlaces() {
  const { submitData, item, isReview, sheet, dealData, activeGroup } = usePlayer()
  const isWithheld = Boolean(item.releaseAnswerAtFinish)

  function marksToExplain(): Mark[] {
    if (!isReview) return item.homeworkType === 'OCR' ? [] : ['blank', 'complete']
    return isWithheld
      ? ['yellow', 'approved', 'pendingApproval']
      : ['correct', 'wrong', 'approved', 'pendingApproval']
  }

  function markOf(group: SubmitGroup, question: SubmitQuestion): Mark {
    if (!isReview) {
      const state = { feedbackView: group.FeedbackViewed, submitData, groupType: group.GroupType }
      return answerStyleFilter(question, state) as Mark
    }
    if (group.GroupType === GroupType.writing) {
      return submitData.WritingScore == null ? 'pendingApproval' : 'approved'
    }
    if (isWithheld) return 'yellow'
    return question.IsQuestionCorrect === 1 ? 'correct' : 'wrong'
  }

  function placesOf({ QuestionGroups }: QuestionCategory<SubmitGroup>, categaryIndex: number): Place[] {
    const current = activeGroup().BeginQuestionNumber + dealData.questionActiveIndex
    return QuestionGroups.flatMap((group, groupIndex) => {
      const isNewType = group.QuestionTypeId !== QuestionGroups[groupIndex - 1]?.QuestionTypeId
      const last = group.Questions.length - 1
      return group.Questions.map((question, questionIndex) => ({
        position: { categaryIndex, groupIndex, questionIndex },
        number: question.questionNumber,
        mark: markOf(group, question),
        isCurrent: question.questionNumber === current,
        heading: isNewType && questionIndex === 0 ? group.QuestionTypeTitle : undefined,
        hasLine: questionIndex === last && hasLineBehind(group, QuestionGroups[groupIndex + 1]),
      }))
    })
  }

  const categories = shallowRef<{ title: string; places: Place[] }[]>([])
  watchEffect(() => {
    // A long test has many places, and nobody sees them change while the sheet is closed.
    if (!sheet.isOpen) return
    categories.value = submitData.QuestionCategorys.map((category, index) => ({
      title: category.CategoryTitle === '口语运用' ? '' : category.CategoryTitle,
      places: placesOf(category, index),
    }))
  })

  return { categories, legend: marksToExplain() }
}
