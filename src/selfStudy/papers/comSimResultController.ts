import { computed, reactive } from 'vue'
import { useAnswer } from '@/common-components/useAnswer'
import { oneAtATime } from '@/core/doubleTap'
import { usePage } from '@/core/page'
import { outcomeOf } from '../levels/outcome'
import { comSimListService } from './comSimListService'
import { type PaperItem, REPORT } from './paperItem'
import { usePaperResult } from './paperResult'

/** How a paper went that was handed in just now. */
export function comSimResultController() {
  const page = usePage<PaperItem>()
  const item = page.data
  const paper = usePaperResult(item)
  const topThree = useAnswer(
    async () => (await comSimListService.getLevelTop3(item.suitId)).data.topThreeList ?? [],
  )
  const outcome = computed(() => {
    const result = paper.questionResult.value
    return result && outcomeOf(result.isFirstSubmit, result.score > result.maxScore)
  })
  const goComSimReportTab = oneAtATime(() => page.replaceBy(REPORT, { data: item }))
  page.onBackButton(goComSimReportTab)

  return reactive({
    ...paper,
    outcome,
    celebrates: computed(() => outcome.value !== 'none' && Number(paper.questionResult.value?.score) > 0),
    topThree,
    returnMainPage: () => page.close(),
    goComSimReportTab,
  })
}
