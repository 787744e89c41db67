import { reactive } from 'vue'
import type { User } from '@/core/appState'
import { rootConfig } from '@/core/config'
import type { Failure } from '@/core/http'
import { loginService, userService } from '@/core/loginService'
import { formProblem, tokenFailureText } from '@/core/loginTexts'
import { globalNavigator } from '@/core/navigator'
import { showAlert, tellFailure } from '@/core/notices'
import { usePage } from '@/core/page'
import type { TokenRecord } from '@/core/session'
import { keep } from '@/core/storedRecord'
import type { BindingData } from './confirmBindController'

/** Asks for the account to bind to the education cloud. Nobody is signed in before the accounts are bound. */
export function eduyunLoginController() {
  /** The account that the pupil has confirmed, when only its password was missing. */
  const page = usePage<{ confirmed: User } | undefined>()
  const whileHere = page.latest()

  const events = reactive({
    username: localStorage.getItem('username') ?? '',
    password: '',
    isSigningIn: false,
    currentVersion: rootConfig.currentVersion,
    forgetPwd: () => globalNavigator.pushPage('pages/forgetPassword'),
    toPushRegist: () => globalNavigator.pushPage('pages/registSteps/verifyTelephone'),

    async login() {
      if (events.isSigningIn) return
      const problem = formProblem(events.username, events.password)
      if (problem) return showAlert('提示', problem)
      events.isSigningIn = true
      await doLogin({ username: events.username.replace(/\s/g, ''), password: events.password })
      events.isSigningIn = false
    },
  })

  async function doLogin(login: { username: string; password: string }) {
    let token: TokenRecord
    try {
      const param = { ...login, identity: 'student' as const }
      token = (await whileHere(loginService.getAccessTokenByNameAndPwd(param))).data
    } catch (failure) {
      const text = tokenFailureText(failure as Failure)
      if (text) showAlert('提示', text)
      return
    }
    try {
      const { data: user } = await whileHere(userService.getUserOf(token))
      const isConfirmed = page.data?.confirmed.ubuserId === user.ubuserId
      const data: BindingData = { login, user, isConfirmed }
      await globalNavigator.resetToPage('pages/eduyunBind/confirmBind', { data })
    } catch (failure) {
      const isForbidden = (failure as Failure).status === 403
      tellFailure(failure, isForbidden ? '此用户没有相应的权限' : '获取用户信息失败')
    }
  }

  // Written for others who read this storage, as on the login page: the app itself doesn't.
  keep('curriculumId', 'relogin')
  keep('curriculumIndex', '0')
  return events
}
