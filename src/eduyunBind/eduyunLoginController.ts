import { reactive } from 'vue'
import { root } from '@/core/appState'
import { rootConfig } from '@/core/config'
import type { Failure } from '@/core/http'
import { loginService } from '@/core/loginService'
import { formProblem, tokenFailureText } from '@/core/loginTexts'
import { globalNavigator } from '@/core/navigator'
import { showAlert } from '@/core/notices'
import { usePage } from '@/core/page'
import { forgetLogin, type TokenRecord, useToken } from '@/core/session'
import { userOf } from '@/core/userOf'

/** Asks whose account the education cloud shall lead to. */
export function eduyunLoginController() {
  const page = usePage()
  const whileHere = page.latest()

  const events = reactive({
    username: localStorage.getItem('username') ?? '',
    password: '',
    loginBtnState: false,
    currentVersion: rootConfig.currentVersion,
    forgetPwd: () => globalNavigator.pushPage('pages/forgetPassword'),
    toPushRegist: () => globalNavigator.pushPage('pages/registSteps/verifyTelephone'),

    async login() {
      if (events.loginBtnState) return
      const problem = formProblem(events.username, events.password)
      if (problem) return showAlert('提示', problem)
      events.loginBtnState = true
      await doLogin({ username: events.username.replace(/\s/g, ''), password: events.password })
      events.loginBtnState = false
    },
  })

  async function doLogin(login: { username: string; password: string }) {
    try {
      const param = { ...login, identity: 'student' as const }
      const { data } = await whileHere(loginService.getAccessTokenByNameAndPwd(param))
      await getUserInfo(data, login)
    } catch (failure) {
      const text = tokenFailureText(failure as Failure)
      if (text) showAlert('提示', text)
    }
  }

  /** The sign-in is only kept once the accounts are bound. */
  async function getUserInfo(token: TokenRecord, login: { username: string; password: string }) {
    try {
      root.user = await userOf(token, page)
    } catch (failure) {
      const isForbidden = (failure as Failure).status === 403
      return showAlert('提示', isForbidden ? '此用户没有相应的权限' : '获取用户信息失败')
    }
    useToken(token)
    await forgetLogin()
    await globalNavigator.resetToPage('pages/eduyunBind/confirmBind', { data: login })
  }

  localStorage.setItem('curriculumId', 'relogin')
  localStorage.setItem('curriculumIndex', '0')
  return events
}
