import { computed, markRaw, onScopeDispose } from 'vue'
import { getCurrentFeedbackViewed, questionsOf } from '../groups'
import { usePlayer } from '../player'
import type { DisplayGroup, GroupPage, SubmitGroup, SubmitQuestion } from '../records'

/** What every question component is given. */
export interface GroupProps {
  article: DisplayGroup
  /** Where its answers are written; changed through `setAnswer` alone. */
  currentSubmit: SubmitGroup
  /** Its page in the player. */
  indexArticle: number
}

/** A group of questions as its component sees it. */
export function useGroup({ article, currentSubmit, indexArticle }: GroupProps) {
  const player = usePlayer()
  const { dealData, item } = player
  const { isReadOnly = false } = player.settings
  const answers = currentSubmit.Questions
  const isRevealed = computed(() => getCurrentFeedbackViewed(article))
  const releaseAnswerAtFinish = item.releaseAnswerAtFinish ?? ''
  return {
    player,
    article,
    currentSubmit,
    indexArticle,
    questions: questionsOf(article),
    answers,
    /** An answer as the pupil sees it: whoever looks at a question again thinks about it first. */
    answerTo: (index: number): SubmitQuestion =>
      isReadOnly && !isRevealed.value
        ? { ...answers[index], UserResponse: [], BlankAnswers: [] }
        : answers[index],
    isActive: computed(() => dealData.articleActiveIndex === indexArticle),
    isRevealed,
    /** Nothing can be answered here, or not any more. */
    isClosed: computed(() => isReadOnly || isRevealed.value),
    isLastGroup: indexArticle === dealData.QuestionGroups.length - 1,
    /** When withheld answers are published; until then nobody sees right or wrong. */
    releaseAnswerAtFinish,
    /** The mark of an answer in a text; its CSS class ends with it. */
    markOf(isRight: boolean) {
      if (releaseAnswerAtFinish) return 'withheld'
      if (!isRevealed.value) return 'open'
      return isRight ? 'right' : 'wrong'
    },
    dealDataType: dealData.Type,
    canCheck: computed(() => !dealData.DisabledFeedback && !isRevealed.value),
    /** The question's own id, for those who prepare homework. */
    idMark: (questionId: number) => (item.channel === 'manageCheckPreview' ? `[${questionId}]` : ''),
  }
}

/** Lets the player ask the page of a group for its questions, as long as it is mounted. */
export function useGroupPage(article: DisplayGroup, page: GroupPage) {
  article.currentTargetElem = markRaw(page)
  onScopeDispose(() => {
    article.currentTargetElem = undefined
  })
}

export type Group = ReturnType<typeof useGroup>
