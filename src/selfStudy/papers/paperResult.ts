import { computed } from 'vue'
import type { Position } from '@/common-components/homework/launchItem'
import { useAnswer } from '@/common-components/useAnswer'
import { oneAtATime } from '@/core/doubleTap'
import { type Answer, fill } from '@/core/http'
import { globalNavigator } from '@/core/navigator'
import { isEmpty } from '@/core/util'
import { comSimListService } from './comSimListService'
import { type PaperItem, PLAYER } from './paperItem'

const START: Position = { categoryIndex: 0, groupIndex: 0, questionIndex: 0 }

/** Treats an empty record as a failure, so that the pupil can retry. */
export async function filled<Result>(answer: Promise<Answer<Result>>) {
  const { data } = await answer
  if (isEmpty(data)) throw new Error('The server has sent an empty result')
  return data
}

/** The result of a paper with the ways that lead on from it. */
export function usePaperResult(item: PaperItem) {
  const { suitId, suitName, userId } = item
  const answer = useAnswer(async () => {
    const result = await filled(comSimListService.resultService(suitId, userId))
    return fill(result, { score: 0, maxScore: 0, stars: 0, correctNum: 0 })
  })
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
