import { expect, onTestFinished, test, vi } from 'vitest'
import { push } from '@/platform/push'
import { usePlatform } from '@/testing/platform'
import { root } from './appState'
import { listen } from './broadcast'
import { loginService, userService } from './loginService'
import { logout } from './logout'
import { globalNavigator, type Page, registerPages } from './navigator'
import { notices } from './notices'
import { finishLeave, signInAs } from './pupil'
import { rememberedLogin, rememberLogin, restoreToken, session, storeToken } from './session'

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
  root.user = (await userService.getUser()).data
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

const QUESTION = '还有答案没有传上去，现在退出可能会丢失'

/** A pupil signs out while an answer doesn't get through. */
async function leaveWork(work: Promise<unknown>) {
  const { user } = platform.signIn()
  root.user = user
  ;(globalNavigator.pages as Page[]).splice(0)
  notices.alerts = []
  await rememberLogin('nibbo2027', 'Nibbo2027')
  localStorage.setItem('historySearchContent', '["过去式"]')
  onTestFinished(listen('signingOut', lastWork => lastWork.push(work)))
  return { user, isOut: logout(), stored: () => [{ ...localStorage }, session.basicAuthHeaderValue] }
}

test('whoever has answers that do not get through may wait, and nothing has changed', async () => {
  const { user, isOut, stored } = await leaveWork(Promise.reject(new Error('no network')))
  await vi.waitFor(() => expect(notices.alerts).toMatchObject([{ text: QUESTION }]))
  notices.alerts[0].answered?.(false)
  await isOut
  expect(root.user).toEqual(user)
  expect(stored()).toEqual([
    expect.objectContaining({ historySearchContent: '["过去式"]', token_type: 'Bearer' }),
    expect.stringMatching(/^Bearer /),
  ])
  expect(await rememberedLogin()).toEqual({ username: 'nibbo2027', password: 'Nibbo2027' })
  finishLeave()
  expect(root.user).toEqual(user)
})

test('whoever closes the app while the last answers are on their way has left all the same', async () => {
  const { stored } = await leaveWork(new Promise(() => {}))
  finishLeave()
  expect(restoreToken()).toBeNull()
  expect(stored()).toEqual([{ username: 'nibbo2027' }, ''])
  expect((await rememberedLogin()).password).toBe('')
})

test('the session holds for eight seconds, then the pupil is asked', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const { user } = await leaveWork(new Promise(() => {}))
  await vi.advanceTimersByTimeAsync(7900)
  expect([root.user, notices.alerts]).toEqual([user, []])
  await vi.advanceTimersByTimeAsync(200)
  notices.alerts[0].answered?.(true)
  await vi.advanceTimersByTimeAsync(0)
  expect([root.user, session.basicAuthHeaderValue]).toEqual([null, ''])

  // What is still under way would go on in the name of the next pupil.
  const reload = vi.spyOn(location, 'reload').mockReturnValue()
  const next = platform.state.pupils[1]
  signInAs({ refresh_token: '', ...platform.state.sessions.open(next) }, next.user)
  await vi.advanceTimersByTimeAsync(0)
  expect(reload).toHaveBeenCalledOnce()
  expect([root.user, session.basicAuthHeaderValue]).toEqual([null, ''])
  expect(restoreToken()).not.toBeNull()
})
