import { oneAtATime } from '@/core/doubleTap'
import { eduyunBindService, tokenOf } from '@/core/eduyunBindService'
import { userService } from '@/core/loginService'
import { globalNavigator } from '@/core/navigator'
import { loadingModal, tellFailure } from '@/core/notices'
import { enterAs } from '@/core/pupil'
import { eduyunUser } from './eduyunUser'

/** For a pupil of the education cloud who has no account here, or has not bound it yet. */
export function eduyunAccountController() {
  const user = eduyunUser()

  return {
    user,
    toLogin: () => globalNavigator.pushPage('pages/eduyunBind/eduyunLogin'),

    newUser: oneAtATime(async () => {
      try {
        const token = tokenOf(await loadingModal.during(eduyunBindService.eduyunUsers(user)))
        // The account exists by now, so a failure stops nothing: home loads a missing user record.
        const record = await userService.getUserOf(token).catch(() => null)
        await enterAs(token, record?.data ?? null)
      } catch (failure) {
        tellFailure(failure, '新用户注册失败')
      }
    }),
  }
}
