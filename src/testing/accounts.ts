import { beforeEach, vi } from 'vitest'
import { root } from '@/core/appState'
import { loginService, userService } from '@/core/loginService'
import { globalNavigator, type Page, registerPages } from '@/core/navigator'
import { notices } from '@/core/notices'
import { forgetLogin, session, storeToken } from '@/core/session'
import { runPage } from './runPage'

export const PASSWORD = 'Nibbo2027'

const stack = globalNavigator.pages as Page[]
let leave = () => {}

/** Each test begins at the login, where nobody is signed in. `names` are pages that it may lead to. */
export function beginAtLogin(...names: string[]) {
  const empty = async () => ({ default: {} })
  registerPages(Object.fromEntries(['home', 'login', ...names].map(name => [`pages/${name}`, empty])))
  beforeEach(async () => {
    stack.splice(0, stack.length, { path: 'pages/login' } as Page)
    Object.assign(notices, { alerts: [], offline: false })
    root.user = null
    session.basicAuthHeaderValue = undefined
    await forgetLogin()
    vi.spyOn(console, 'debug').mockReturnValue()
    return () => leave()
  })
}

/** Runs a controller as the top page. The one before ends. */
export function openPage<Controller>(controller: () => Controller, data?: unknown) {
  leave()
  const run = runPage(controller, data)
  stack.push(run.page)
  leave = run.leave
  return run.events
}

export async function signInAs(username: string) {
  const user = { username, password: PASSWORD, identity: 'student' } as const
  storeToken((await loginService.getAccessTokenByNameAndPwd(user)).data)
  const { data } = await userService.getUser()
  root.user = data
  return data
}
