import { beforeEach, expect, test, vi } from 'vitest'
import { root } from '@/core/appState'
import { globalNavigator, type Page, registerPages } from '@/core/navigator'
import { storeToken } from '@/core/session'
import { usePlatform } from '@/testing/platform'
import { runPage } from '@/testing/runPage'
import { paths } from '@/testing/seen'
import { homeController } from './homeController'

vi.mock('@/platform/hostedVideo', () => ({ async loadHostedVideo() {} }))
const platform = usePlatform()
const stack = globalNavigator.pages as Page[]
registerPages({ 'pages/login': async () => ({ default: {} }) })

let leave = () => {}

function open(username: string) {
  const pupil = platform.state.pupils.find(({ user }) => user.username === username)
  if (!pupil) throw new Error(`No pupil ${username}`)
  storeToken({ refresh_token: '', ...platform.state.sessions.open(pupil) })
  const run = runPage(homeController, undefined, 'pages/home')
  stack.push(run.page)
  leave = run.leave
  return run.events
}

beforeEach(() => {
  stack.splice(0)
  root.user = null
  localStorage.setItem('isAgreeUserInstructionStudent', 'true')
  vi.spyOn(console, 'debug').mockReturnValue()
  return () => leave()
})

test('a pupil whose record did not come at the start tries again', async () => {
  platform.fail('/sec/users', 0)
  const events = open('NIBBO2027')
  await vi.waitFor(() => expect(events.failed).toBe(true))
  await events.fetchUser()
  expect([events.failed, events.user?.fullName]).toEqual([false, '倪小波'])
})

test.each([
  ['WANGHAORAN', 200],
  ['ZHANGXINYI', 200],
  ['NIBBO2027', 403],
])('%s has to pass the login page when the record comes late, with status %i', async (name, status) => {
  platform.fail('/sec/users', status)
  open(name)
  await vi.waitFor(() => expect(paths()).toEqual(['pages/login']))
  expect(root.user).toBeNull()
})
