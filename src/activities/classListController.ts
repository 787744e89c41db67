import { reactive } from 'vue'
import { root } from '@/core/appState'
import { reasonOf } from '@/core/http'
import { usePage } from '@/core/page'
import { doubleEggService, type RankingRow } from './doubleEggService'
import { tablePages } from './tablePages'

const PAGE_SIZE = 15

/** How the classes stand in the activity of Christmas and New Year. */
export function classListController() {
  const page = usePage()
  const events = reactive({
    /** Rank of the pupil's own class. */
    classOrder: '无' as string | number,
    table: tablePages<RankingRow>([], PAGE_SIZE),
  })

  async function loadRanking() {
    events.table = tablePages(await page.latest()(doubleEggService.getBillBoard()), PAGE_SIZE)
  }

  async function loadClassOrder() {
    const sessionId = root.user?.classDft?.globalSessionId
    if (!sessionId) return
    const { data } = await page.latest()(doubleEggService.getClassOrder(sessionId))
    events.classOrder = data.rank || '无'
  }

  const leaveIt = (failure: unknown) => console.debug('The ranking is not complete', reasonOf(failure))
  loadRanking().catch(leaveIt)
  loadClassOrder().catch(leaveIt)
  return events
}
