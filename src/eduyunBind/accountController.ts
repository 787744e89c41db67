import { reactive } from 'vue'
import { eduyunBindService, tokenOf } from '@/core/eduyunBindService'
import { globalNavigator } from '@/core/navigator'
import { loadingModal, showAlert } from '@/core/notices'
import { eduyunUser, enterHome } from './eduyunUser'

/** For a pupil of the education cloud who has no account here, or has not bound it yet. */
export function eduyunAccountController() {
  const events = reactive({
    user: eduyunUser(),
    busy: false,
    toLogin: () => globalNavigator.pushPage('pages/eduyunBind/eduyunLogin'),

    async newUser() {
      if (events.busy) return
      events.busy = true
      try {
        enterHome(tokenOf(await loadingModal.during(eduyunBindService.eduyunUsers(events.user))))
      } catch {
        showAlert('提示', '新用户注册失败')
      }
      events.busy = false
    },
  })
  return events
}
