import { expect, test, vi } from 'vitest'
import { push } from '@/platform/push'
import { usePlatform } from '@/testing/platform'
import { root } from './appState'
import { listen } from './broadcast'
import { loginService, userServicezz } from './loginService'
import { logout } from './logout'
import { globalNavigator, type Page, registerPages } from './navigator'
import { rememberedLogin, rememberLogin, session, storeToken } from './session'

const platform = usePlatform()
registerPages({ 'pages/login': async () => ({ default: {} }) })

test.each([
  ['', 'device 7', { username: 'NIBBO2027', cellNumber: '13800000001' }],
  // After a start with a stored session nobody has asked for it yet.
  ['', '', { username: 'NIBBO2027', cellNumber: '13800000001' }],
  ['passed through', 'device 7', null],
])('signing out (%s, %s) leaves nothing of the pupil but a name for the form', async (passing, id, user) => {
  const login = { username: 'nibbo2027', password: 'Nibbo2027' }
  storeToken((await loginService.getAccessTokenByNameAndPwd({ ...login, identity: 'student' })).data)
  await rememberLogin(login.username, login.password)
  root.user = (await userServicezz.getUser()).data
  root.registrationID = id
  ;(globalNavigator.pages as Page[]).splice(0)
  vi.spyOn(push, 'registrationId').mockResolvedValue('device 7')
  sessionStorage.setItem('access_token', passing)
  const left = { isAgreeUserInstructionStudent: 'true', fontStyle: 'big' }
  const gone = { userid: '1', modelIdentity: '{}', 'book 3 selfStudyReadingTemlateData': '{}' }
  for (const [key, value] of Object.entries({ ...left, ...gone })) localStorage.setItem(key, value)

  logout()
  await vi.waitFor(() => expect(globalNavigator.topPage?.data).toEqual({ user }))
  const unbinding = platform.received.find(({ method }) => method === 'DELETE')
  expect(unbinding).toMatchObject({ path: expect.stringContaining('/device 7/student') })
  expect(unbinding?.authorization).toMatch(/^Bearer /)
  expect({ ...localStorage }).toEqual({ ...left, username: login.username })
  expect(sessionStorage).toHaveLength(0)
  expect(session.basicAuthHeaderValue).toBe('')
  expect(await rememberedLogin()).toEqual({ ...login, password: '' })
})

test('the session holds until the last work is done, or has taken too long', async () => {
  vi.useFakeTimers()
  const { user } = platform.signIn()
  root.user = user
  vi.spyOn(push, 'registrationId').mockResolvedValue('')
  const end = listen('signingOut', lastWork => lastWork.push(new Promise(() => {})))
  logout()
  await vi.advanceTimersByTimeAsync(7900)
  expect(root.user).toEqual(user)
  await vi.advanceTimersByTimeAsync(200)
  expect([root.user, session.basicAuthHeaderValue]).toEqual([null, ''])
  end()
  vi.useRealTimers()
})
