import { computed } from 'vue'
import { getCurrentFeedbackViewed, questionsOf } from '../groups'
import { usePlayer } from '../player'
import type { DisplayGroup, SubmitGroup } from '../records'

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
  return {
    player,
    article,
    currentSubmit,
    indexArticle,
    questions: questionsOf(article),
    answers: currentSubmit.Questions,
    isActive: computed(() => dealData.articleActiveIndex === indexArticle),
    isRevealed: computed(() => getCurrentFeedbackViewed(article)),
    isLastGroup: indexArticle === dealData.QuestionGroups.length - 1,
    /** When withheld answers are published; until then nobody sees right or wrong. */
    releaseAnswerAtFinish: item.releaseAnswerAtFinish ?? '',
    dealDataType: dealData.Type,
    canCheck: computed(() => !dealData.DisabledFeedback && !getCurrentFeedbackViewed(article)),
    /** The question's own id, for those who prepare homework. */
    idMark: (questionId: number) => (item.channel === 'manageCheckPreview' ? `[${questionId}]` : ''),
  }
}

export type Group = ReturnType<typeof useGroup>
