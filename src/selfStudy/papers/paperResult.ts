import { computed } from 'vue'
import type { Position } from '@/common-components/homework/launchItem'
import { useAnswer } from '@/common-components/useAnswer'
import { oneAtATime } from '@/core/doubleTap'
import { globalNavigator } from '@/core/navigator'
import { comSimListService } from './comSimListService'
import { type PaperItem, PLAYER } from './paperItem'

interface Question {
  /** 1: right. */
  CorrectResponse: number
}

interface Group {
  GroupType: number
  QuestionTypeId?: number
  QuestionTypeTitle?: string | null
  Questions: Question[]
}

export interface PaperCategory {
  CategoryTitle: string
  QuestionGroups?: Group[] | null
}

/** What the pupil has made of a paper the last time, and before. */
interface PaperResult {
  score: number
  /** The best and the worst until then. */
  maxScore: number
  minScore: number
  maxScoreTimeSpend: string
  stars: number | null
  isFirstLevel: boolean
  isFirstSubmit: boolean
  isSubmittedToday: boolean
  timeSpent: string
  correctNum: number
  sum: number
  difficulty: number | string
  QuestionCategorys: PaperCategory[] | null
}

const START: Position = { categaryIndex: 0, groupIndex: 0, questionIndex: 0 }

/** The result of a paper with the ways that lead on from it. */
export function usePaperResult(item: PaperItem) {
  const { suitId, suitName, userId } = item
  const answer = useAnswer(
    async () => (await comSimListService.resultService<PaperResult>(suitId, userId)).data,
  )
  /** Shows the question with its answer. */
  const turnTo = oneAtATime((position: Position) =>
    globalNavigator.pushPage(PLAYER, { data: { ...item, ...position, prePage: 'comSimReport' } }),
  )

  return {
    answer,
    questionResult: computed(() => answer.data),
    turnTo,
    watchAnalysis: () => turnTo(START),
    openRanking: () =>
      globalNavigator.pushPage('pages/selfStudy/levelRanking', {
        data: { isExam: true, suitId, suitName, levelName: suitName },
      }),
  }
}
