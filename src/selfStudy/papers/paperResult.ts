import { markRaw, reactive } from 'vue'
import type { Position } from '@/common-components/homework/launchItem'
import { oneAtATime } from '@/core/doubleTap'
import { reasonOf } from '@/core/http'
import { globalNavigator } from '@/core/navigator'
import { usePage } from '@/core/page'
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
  const newest = usePage().latest()
  const { suitId, suitName, userId } = item

  const events = reactive({
    questionResult: null as PaperResult | null,
    failed: false,

    async load() {
      events.failed = false
      try {
        const { data } = await newest(comSimListService.resultService<PaperResult>(suitId, userId))
        events.questionResult = markRaw(data)
      } catch (failure) {
        console.debug('The paper has no result', reasonOf(failure))
        events.failed = true
      }
    },

    /** Shows the question with its answer. */
    turnTo: oneAtATime((position: Position) =>
      globalNavigator.pushPage(PLAYER, { data: { ...item, ...position, prePage: 'comSimReport' } }),
    ),
    watchAnalysis: () => events.turnTo(START),

    openRanking: () =>
      globalNavigator.pushPage('pages/selfStudy/levelRanking', {
        data: { isExam: true, suitId, suitName, levelName: suitName },
      }),
  })

  events.load()
  return events
}
