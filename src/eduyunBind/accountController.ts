import { oneAtATime } from '@/core/doubleTap'
import { eduyunBindService, tokenOf } from '@/core/eduyunBindService'
import { globalNavigator } from '@/core/navigator'
import { loadingModal, showAlert } from '@/core/notices'
import { eduyunUser, enterHome } from './eduyunUser'

/** For a pupil of the education cloud who has no account here, or has not bound it yet. */
export function eduyunAccountController() {
  const user = eduyunUser()

  return {
    user,
    toLogin: () => globalNavigator.pushPage('pages/eduyunBind/eduyunLogin'),

    newUser: oneAtATime(async () => {
      try {
        const answer = await loadingModal.during(eduyunBindService.eduyunUsers(user))
        await enterHome(tokenOf(answer))
      } catch {
        showAlert('提示', '新用户注册失败')
      }
    }),
  }
}
