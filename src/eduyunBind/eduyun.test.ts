import { beforeEach, expect, test, vi } from 'vitest'
import { root } from '@/core/appState'
import { broadcast } from '@/core/broadcast'
import { launch } from '@/core/launch'
import { loginService, userServicezz } from '@/core/loginService'
import { globalNavigator, type Page, registerPages } from '@/core/navigator'
import { notices } from '@/core/notices'
import { forgetLogin, rememberedLogin, rememberLogin, session, storeToken } from '@/core/session'
import { usePlatform } from '@/testing/platform'
import { runPage } from '@/testing/runPage'
import { paths, texts } from '@/testing/seen'
import { eduyunAccountController } from './accountController'
import { eduyunConfirmBindController } from './confirmBindController'
import { eduyunConfirmLoginController } from './confirmLoginController'
import { eduyunLoginController } from './eduyunLoginController'
import { followScanLogin, ticketOf } from './scanLogin'

const PASSWORD = 'Nibbo2027'
const KNOWN = 'tolvane://scan?ticket=ST-known'
const NEW = 'tolvane://scan?ticket=ST-new'
const platform = usePlatform()
const { sent } = platform
const stack = globalNavigator.pages as Page[]
const empty = async () => ({ default: {} })
const NAMES = ['home', 'eduyunBind/account', 'eduyunBind/confirmBind', 'eduyunBind/eduyunLogin']
registerPages(Object.fromEntries([...NAMES, 'eduyunBind/confirmLogin'].map(name => [`pages/${name}`, empty])))

let leave = () => {}

function open<T>(controller: () => T, data?: unknown) {
  leave()
  const run = runPage(controller, data)
  stack.push(run.page)
  leave = run.leave
  return run.events
}

async function signIn(username: string) {
  const user = { username, password: PASSWORD, identity: 'student' } as const
  storeToken((await loginService.getAccessTokenByNameAndPwd(user)).data)
  root.user = (await userServicezz.getUser()).data
}

const opened = (path: string) => vi.waitFor(() => expect(globalNavigator.topPage?.path).toBe(path))

beforeEach(async () => {
  stack.splice(0, stack.length, { path: 'pages/login' } as Page)
  Object.assign(notices, { alerts: [], offline: false })
  root.user = null
  session.basicAuthHeaderValue = undefined
  await forgetLogin()
  vi.spyOn(console, 'debug').mockReturnValue()
  return () => leave()
})

test.each([
  ['app://scan?ticket=ST-1', 'ST-1'],
  ['app://scan?ticket=ST-1&platform=ios&clientType=teacher', 'ST-1'],
  ['app://scan?from=cloud&ticket=ST-1&more=2', 'ST-1'],
  ['app://scan?ticket=a%26b+c=', 'a&b+c='],
  ['app://scan?', ''],
  ['app://scan', ''],
])('the ticket of %s is "%s"', (link, ticket) => {
  expect(ticketOf(link)).toBe(ticket)
})

test('a link waits until the login stands; a second scan takes the place of the first', async () => {
  stack.splice(0)
  launch.urlSchemeData = KNOWN
  followScanLogin()
  broadcast('urlSchemeData', KNOWN)
  expect(paths()).toEqual([])
  globalNavigator.pushPage('pages/home')
  await opened('pages/eduyunBind/confirmLogin')
  launch.urlSchemeData = NEW
  broadcast('urlSchemeData', NEW)
  await vi.waitFor(() => expect(globalNavigator.topPage?.data).toEqual({ urlScheme: NEW }))
  expect(paths()).toHaveLength(2)
})

test('a pupil whom the platform knows is at home at once', async () => {
  await signIn('NIBBO2027')
  open(eduyunConfirmLoginController, { urlScheme: KNOWN }).handClick()
  await vi.waitFor(() => expect(paths()).toEqual(['pages/home']))
  expect(root.user?.fullName).toBe('孙宇航')
  expect(localStorage.getItem('token_type')).toBe('Eduyun')
  expect(localStorage.getItem('userid')).toBe(String(root.user?.ubuserId))
  expect(sessionStorage.getItem('eduyunUserData')).not.toContain('accessToken')
})

test('without a user record whoever was signed in before goes on', async () => {
  await signIn('NIBBO2027')
  const token = localStorage.getItem('access_token')
  platform.fail('/sec/users', 500)
  await open(eduyunConfirmLoginController, { urlScheme: KNOWN }).handClick()
  expect(texts()).toEqual(['获取用户信息失败，请重新扫码登录'])
  expect(localStorage.getItem('access_token')).toBe(token)
  expect((await userServicezz.getUser()).data.fullName).toBe('倪小波')
})

test('an expired ticket only asks for another scan', async () => {
  const events = open(eduyunConfirmLoginController, { urlScheme: 'app://scan?ticket=old' })
  await events.handClick()
  await events.handClick()
  expect(texts()).toEqual(['认证已失效，请重新扫码登录'])
  expect(events.expired).toBe(true)
})

test('a pupil who is new here gets an account, once', async () => {
  open(eduyunConfirmLoginController, { urlScheme: NEW }).handClick()
  await opened('pages/eduyunBind/account')
  const events = open(eduyunAccountController)
  events.newUser()
  events.newUser()
  await vi.waitFor(() => expect(paths()).toEqual(['pages/home']))
  expect(sent('/eduyun/users')).toHaveLength(1)
  expect((await userServicezz.getUser()).data.fullName).toBe('叶知秋')
})

test('the account that is shown is the one that is bound', async () => {
  await signIn('NIBBO2027')
  await rememberLogin('chenyutong', PASSWORD)
  open(eduyunConfirmLoginController, { urlScheme: NEW }).handClick()
  await opened('pages/eduyunBind/confirmBind')
  open(eduyunConfirmBindController).handClick()
  await opened('pages/eduyunBind/eduyunLogin')
  expect(sent('/binding')).toHaveLength(0)

  await rememberLogin('nibbo2027', PASSWORD)
  open(eduyunConfirmBindController).handClick()
  await vi.waitFor(() => expect(paths()).toEqual(['pages/home']))
  expect(sent('/binding')[0].body).toMatchObject({ username: 'nibbo2027', eduyunUserName: '叶知秋' })
})

test('a login for the binding hands on the cleaned name and is kept nowhere', async () => {
  const events = open(eduyunLoginController)
  Object.assign(events, { username: 'nibbo 2027', password: PASSWORD })
  events.login()
  await opened('pages/eduyunBind/confirmBind')
  expect(globalNavigator.topPage?.data).toEqual({ username: 'nibbo2027', password: PASSWORD })
  expect(root.user?.fullName).toBe('倪小波')
  expect(localStorage.getItem('access_token')).toBeNull()
  expect(await rememberedLogin()).toEqual({ username: '', password: '' })
})
