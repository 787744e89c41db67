import { reactive } from 'vue'
import { usePagedList } from '@/common-components/lists/pagedList'
import { showToast } from '@/core/notices'
import { usePage } from '@/core/page'
import { goAwardCenterDetail } from './prizes'
import { awardService, type ExchangeRecord } from './services'
import { forgetUnanswered } from './unansweredExchanges'

/** The pupil's exchanges so far. */
export function converRecordListController() {
  const page = usePage()
  const newest = page.latest()
  const list = usePagedList<ExchangeRecord>(
    async (pageNo, pageSize) => {
      const { data } = await newest(awardService.getChangeHistory({ pageNo, pageSize }))
      if (pageNo === 1 && page.isTop.value) forgetUnanswered()
      return data.rows
    },
    null,
    15,
  )

  // A new exchange has to show at once, or the pupil might pay a second time.
  page.on('update_wish_list', list.refresh)

  return reactive({
    list,
    goAwardCenterDetail({ isDeleted, prizeID }: ExchangeRecord) {
      if (isDeleted === 1) showToast('此奖品已下架，无法查看详情')
      else goAwardCenterDetail(prizeID)
    },
  })
}
