import type { LaunchItem } from '@/common-components/homework/launchItem'
import { openPlayer } from '@/common-components/homework/playerPage'
import { getPlayListSubjectService } from '@/common-components/homework/playListSubjectService'
import { reasonOf } from '@/core/http'
import { showAlert, tellFailure } from '@/core/notices'
import { usePage } from '@/core/page'
import { isEmpty } from '@/core/util'

/** What a module hands to the page it opens. */
export interface ModuleItem extends LaunchItem {
  sessionUserTrackingId: number | string
  allowedAttempts: number
  attemptsLeft: number
}

/** `allowedAttempts` of a module without a limit. */
export const UNLIMITED = -1

type Open = (path: string, options: { data: ModuleItem }) => Promise<unknown>

/** Opens the player of a module, unless it has closed by the server's clock. */
export function usePlayerOpener(open: Open) {
  const newest = usePage().latest()

  return async function openModulePlayer(item: ModuleItem) {
    try {
      const { data, headers } = await newest(
        getPlayListSubjectService.updateModuleAndTrackingDetail(item.sessionUserTrackingId),
      )
      const dueDate = data[0]?.dueDate
      const now = Date.parse(headers.date) || Date.now()
      if (!isEmpty(dueDate) && now > Number(dueDate) * 1000) {
        showAlert('提示', '该课件已经过期，请联系系统管理员。')
      } else await openPlayer(item, player => open(player, { data: item }))
    } catch (failure) {
      console.debug('Nobody knows whether the module is still open', reasonOf(failure))
      tellFailure(failure, '练习没有打开，请再试一次')
    }
  }
}
