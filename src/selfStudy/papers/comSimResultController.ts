import { computed, reactive, toRefs } from 'vue'
import { oneAtATime } from '@/core/doubleTap'
import { reasonOf } from '@/core/http'
import { usePage } from '@/core/page'
import { outcomeOf } from '../components/outcome'
import type { RankingRow } from '../selfStudyService'
import { comSimListService } from './comSimListService'
import { type PaperItem, REPORT } from './paperItem'
import { usePaperResult } from './paperResult'

/** How a paper went that was handed in just now. */
export function comSimResultController() {
  const page = usePage<PaperItem>()
  const item = page.data
  const paper = usePaperResult(item)
  const outcome = computed(() => {
    const result = paper.questionResult
    return result ? outcomeOf(result.isFirstSubmit, result.score > result.maxScore) : undefined
  })
  const goComSimReportTab = oneAtATime(() => page.replaceBy(REPORT, { data: item }))

  const events = reactive({
    ...toRefs(paper),
    outcome,
    celebrates: computed(() => outcome.value !== 'none' && Number(paper.questionResult?.score) > 0),
    topThree: [] as RankingRow[],
    returnMainPage: () => page.close(),
    goComSimReportTab,
  })

  async function getCityLevel() {
    const { data } = await page.latest()(comSimListService.getLevelTop3(item.suitId))
    events.topThree = data.topThreeList ?? []
  }

  getCityLevel().catch(failure => console.debug('The best three are not known', reasonOf(failure)))
  page.onBackButton(goComSimReportTab)
  return events
}
