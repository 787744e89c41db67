import { reactive } from 'vue'
import { sharedPage, shareTo, type Target } from '@/common-components/dialogs/sharing'
import { showGuides } from '@/common-components/guides/guides'
import { usePagedList } from '@/common-components/lists/pagedList'
import { oneAtATime } from '@/core/doubleTap'
import { type Failure, reasonOf } from '@/core/http'
import { loadingModal, tellFailure } from '@/core/notices'
import { usePage } from '@/core/page'
import { type RankingRow, selfStudyService } from '../selfStudyService'
import { boardOf, type RankingData, STAR_RANKING, shareTitle } from './boards'

/** Nobody scrolls further than to the hundredth. */
const LAST_PAGE = 5
const INVITATION = '邀请你来《Tolvane星球》来一场真学霸之间的较量吧！'

/** The pupil's place among all others: in a level, in a paper, or by all stars. */
export function rankingController() {
  const page = usePage<RankingData>()
  const board = boardOf(page.page)
  const newest = page.latest()

  async function loadOwnRow() {
    events.ownFailed = false
    try {
      events.ownRow = (await newest(board.ownRow())).data
    } catch (failure) {
      console.debug('The own place is not known', reasonOf(failure))
    }
    events.ownFailed = !events.ownRow
  }

  const list = usePagedList(async (number, size) => {
    if (number === 1) loadOwnRow()
    return number > LAST_PAGE ? [] : (await board.rows(number, size)).data
  }, null)

  async function selfStudyShare(target: Target) {
    try {
      const { _id } = (await loadingModal.during(selfStudyService.generateShareInfo(board.shared), page)).data
      // The pupil has closed the share sheet or the page meanwhile.
      if (!events.isSharing || !page.isOpen) return
      const shared = sharedPage(
        shareTitle(board, events.ownRow?.rankNum),
        INVITATION,
        `selfStudeyShare?id=${_id}`,
      )
      shareTo(target, shared).catch(error => console.debug('Nothing was shared', error))
    } catch (failure) {
      const { data } = failure as Failure<{ message?: string }>
      tellFailure(failure, data?.message ?? '分享没有成功，请稍后再试')
    }
    events.isSharing = false
  }

  const events = reactive({
    board,
    list,
    ownRow: null as RankingRow | null,
    ownFailed: false,
    loadOwnRow,
    isSharing: false,
    share() {
      events.isSharing = true
    },
    cancelShare() {
      events.isSharing = false
    },
    selfStudyShare: oneAtATime(selfStudyShare),
  })

  if (page.page.path === STAR_RANKING) {
    showGuides({ flag: 'rankingList', target: 'share', text: '点这里，把名次告诉同学' })
  }
  return events
}
