/*
 * Checks the old password, the new one and its repetition, sends the change, and then follows one
 * of two ways. From the settings, `goOn` swaps in the token that `change` returns and updates the
 * remembered password, so the pupil stays signed in. After a login, `signInAnew` forgets the
 * stored credentials and leads back to the login page. `change` is wrapped in `doneOnce`: when an
 * answer is lost, a token obtained with the new password proves that the change took place.
 */
import { computed, reactive } from 'vue'
import { root, type User } from '@/core/appState'
import { oneAtATime } from '@/core/doubleTap'
import type { Failure } from '@/core/http'
import { loginService } from '@/core/loginService'
import { globalNavigator } from '@/core/navigator'
import { loadingModal, showAlert } from '@/core/notices'
import { usePage } from '@/core/page'
import { rememberedLoginOf, rememberLogin, replaceToken, type TokenRecord } from '@/core/session'
import { credentials } from '@/platform/credentials'
import { doneOnce } from '../doneOnce'
import { type GateData, passGate } from '../gate/gate'
import { obeysPasswordRule } from '../passwordRule'
import { modifyPwdService, passwordRefusal } from './accountServices'

/** Changes the password: from the settings, or after the login because the first one is too simple. */
export function reModifyPwdController() {
  const page = usePage<
    Partial<GateData> & {
      /** Opened from the settings. */
      isOwnWish?: boolean
    }
  >()
  const { isOwnWish = false, oldPassword = '', user } = page.data

  const events = reactive({
    isOwnWish,
    oldPwd: oldPassword,
    newPwd: '',
    confirmPwd: '',
    isIncomplete: computed((): boolean => {
      const { oldPwd, newPwd, confirmPwd } = events
      // The old password is only measured, since it may predate the rule; the new one must obey it
      // in full. Whether the two new entries agree is checked in `submit`.
      return oldPwd.length < 8 || confirmPwd.length < 8 || !obeysPasswordRule(newPwd)
    }),

    submit: oneAtATime(async () => {
      const { oldPwd, newPwd, confirmPwd } = events
      if (events.isIncomplete) return
      if (newPwd !== confirmPwd) {
        return showAlert('', '两次密码输入不一致哟！', { picture: 'images/Mascot6.png', button: '确认' })
      }
      if (newPwd === oldPwd) return showAlert('提示', '不允许与原密码相同')
      try {
        const token = await loadingModal.during(change())
        await (isOwnWish ? goOn(token, newPwd) : signInAnew())
      } catch (failure) {
        refuse(failure as Failure)
      }
    }),

    goHomePage: () => passGate(user),
  })

  // The password of the latest request. The fields can be edited before the next try, so
  // `events.newPwd` may no longer be what the server was given.
  let sent = ''
  const change = doneOnce(
    async () => {
      const { newPwd, oldPwd } = events
      sent = newPwd
      return (await modifyPwdService.changePassword({ newPwd, oldPwd })).data
    },
    async () => {
      // Null means that the server did not accept `sent`, so the change still has to be made.
      const token = await loginService.tokenOf((root.user ?? user)?.username ?? '', sent)
      if (!token || sent === events.newPwd) return token
      // The first try has worked after all, but by now another password is typed: change that one next.
      events.oldPwd = sent
      return null
    },
  )

  const praise = () =>
    showAlert('', '新密码设置成功，要记住哦~', { picture: 'images/oral/Mascot2.png', button: '知道啦!' })

  async function goOn(token: TokenRecord, password: string) {
    replaceToken(token)
    const login = await rememberedLoginOf(root.user as User)
    // Only a login that is already remembered gets the new password; otherwise nothing is stored.
    if (login) await rememberLogin(login.username, password)
    praise()
    globalNavigator.resetToPage('pages/home')
  }

  async function signInAnew() {
    await credentials.forget()
    praise()
    globalNavigator.resetToPage('pages/login', { data: { user } })
  }

  function refuse(failure: Failure) {
    if (failure.status === -1) return
    showAlert('提示', passwordRefusal(failure) ?? '修改密码失败!')
    Object.assign(events, { oldPwd: oldPassword, newPwd: '', confirmPwd: '' })
  }

  return events
}
