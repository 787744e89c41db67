import type { LaunchItem } from '@/common-components/homework/launchItem'
import { playerPage } from '@/common-components/homework/playerPage'
import { getPlayListSubjectService } from '@/common-components/homework/playListSubjectService'
import { type Failure, reasonOf } from '@/core/http'
import { showAlert, showToast } from '@/core/notices'
import { usePage } from '@/core/page'
import { isEmpty } from '@/core/util'

/** What a module hands to the page it opens. */
export interface ModuleItem extends LaunchItem {
  sessionUserTrackingId: number | string
  allowedAttempts: number
  attemptsLeft: number | null
}

/** Of the attempts allowed: as many as the pupil likes. */
export const UNLIMITED = -1

/** A course that was opened by a link names no subject; its tests are English ones. */
const modulePlayer = ({ subjectId, templateType }: ModuleItem) =>
  playerPage({ subjectId, templateType }) ?? (playerPage({ subjectId: 1, templateType }) as string)

type Open = (path: string, options: { data: ModuleItem }) => Promise<unknown>

/** Opens the player of a module, unless it has closed by the server's clock. */
export function usePlayerOpener(open: Open) {
  const newest = usePage().latest()

  return async function openPlayer(item: ModuleItem) {
    try {
      const { data, headers } = await newest(
        getPlayListSubjectService.updateModuleAndTrackingDetail(item.sessionUserTrackingId),
      )
      const dueDate = data[0]?.dueDate
      const now = Date.parse(headers.date) || Date.now()
      if (!isEmpty(dueDate) && now > Number(dueDate) * 1000) {
        showAlert('提示', '该课件已经过期，请联系系统管理员。')
      } else await open(modulePlayer(item), { data: item })
    } catch (failure) {
      console.debug('Nobody knows whether the module is still open', reasonOf(failure))
      if ((failure as Failure).status !== -1) showToast('练习没有打开，请再试一次')
    }
  }
}
