import { reactive } from 'vue'
import { usePagedList } from '@/common-components/lists/pagedList'
import { broadcast } from '@/core/broadcast'
import { globalNavigator } from '@/core/navigator'
import { tellFailure } from '@/core/notices'
import { usePage } from '@/core/page'
import { isEmpty } from '@/core/util'
import { comSimListService, type PaperRow } from './comSimListService'
import { usePaperFilters } from './paperFilters'
import { PLAYER, paperItem, REPORT, SECRET } from './paperItem'

const PAGE_SIZE = 12
const FINISHED = 3
const UNKNOWN = '-/-'

/** Mock examinations, those of the pupil's own city first. */
export function comSimListController() {
  const page = usePage()
  const newestProgress = page.latest()
  const filters = usePaperFilters()
  let query = filters.marked()

  const list = usePagedList<PaperRow>(
    async (number, pageSize) => {
      if (number === 1) getExerProgress()
      return (await comSimListService.getcomSimLists(query, number, pageSize)).data.rows
    },
    ({ suitId }) => suitId,
    PAGE_SIZE,
  )

  async function getExerProgress() {
    try {
      const { data } = await newestProgress(comSimListService.getExerProgress(query))
      events.proportion = isEmpty(data.proportion) ? UNKNOWN : data.proportion
    } catch (failure) {
      // The list also renews itself, without anybody who waits for it.
      if (events.proportion) return
      events.proportion = UNKNOWN
      if (page.isTop.value) tellFailure(failure, '获取练习进度失败')
    }
  }

  const events = reactive({
    list,
    /** How many of these papers the pupil has done. */
    proportion: '',
    filters,
    isFiltering: false,

    async openFilter() {
      events.isFiltering = true
      if (!(await filters.load())) events.isFiltering = false
    },
    /** Closing the sheet doesn't reload the list, so that all its pages stay. */
    closeFilter() {
      events.isFiltering = false
    },
    applyFilter() {
      events.isFiltering = false
      query = filters.marked()
      events.proportion = ''
      list.restart()
    },

    clickPaperItem: (paper: PaperRow) =>
      globalNavigator.pushPage(paper.statusId === FINISHED ? REPORT : PLAYER, { data: paperItem(paper) }),
    toRecruitSecrets: () => globalNavigator.pushPage(SECRET),
  })

  page.on('comSimCurrentItem', ({ param }) => {
    const fresh = param as PaperRow
    list.rows = list.rows.map(row => (row.suitId === fresh.suitId ? fresh : row))
    events.proportion = ''
    getExerProgress()
  })
  page.untilGone(() => broadcast('updateCountInfo'))
  return events
}
