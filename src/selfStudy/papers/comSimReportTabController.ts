import { computed, reactive } from 'vue'
import { useAfterBreak } from '@/core/afterBreak'
import { oneAtATime } from '@/core/doubleTap'
import { usePage } from '@/core/page'
import { explain } from '../explaining'
import { type PaperItem, PLAYER } from './paperItem'
import { usePaperResult } from './paperResult'

/** The last result of a paper, and how it compares. */
export function comSimReportTabController() {
  const page = usePage<PaperItem>()
  const item = page.data
  const paper = usePaperResult(item)

  /** A paper can be done once a day. */
  async function startAgain() {
    const result = paper.questionResult.value
    if (!result) return
    if (result.isSubmittedToday) await explain('今日已练习，请明日再来')
    else await page.replaceBy(PLAYER, { data: item })
  }

  useAfterBreak(page, isNewDay => {
    // The new result may fail to load.
    if (isNewDay && paper.answer.data) paper.answer.data.isSubmittedToday = false
    paper.answer.ask()
  })
  return reactive({
    ...paper,
    item,
    /** The best and the worst, this time included. */
    extremes: computed(() => {
      const { score = 0, maxScore, minScore } = paper.questionResult.value ?? {}
      return { most: Math.max(score, maxScore ?? score), least: Math.min(score, minScore ?? score) }
    }),
    tab: '报告' as '报告' | '分析',
    startAgain: oneAtATime(startAgain),
  })
}
