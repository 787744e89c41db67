import { beforeEach, expect, test, vi } from 'vitest'
import { root } from '@/core/appState'
import { globalNavigator, type Page, registerPages } from '@/core/navigator'
import { notices } from '@/core/notices'
import { session, storeToken } from '@/core/session'
import { usePlatform } from '@/testing/platform'
import { runPage } from '@/testing/runPage'
import { paths, texts } from '@/testing/seen'
import { throughAccountController } from './throughAccountController'
import { throughModeController } from './throughModeController'

const platform = usePlatform()
const stack = globalNavigator.pages as Page[]
registerPages({ 'pages/home': async () => ({ default: {} }) })

const stored = () => [{ ...localStorage }, { ...sessionStorage }, session.basicAuthHeaderValue, root.user]

function open() {
  const run = runPage(throughAccountController, undefined, 'pages/throughAccount')
  stack.push(run.page)
  return run
}

function type(events: ReturnType<typeof throughAccountController>, text: string) {
  events.inputStudentName = text
  return events.inputChange()
}

async function choose(name: string) {
  const run = open()
  await type(run.events, name)
  run.events.selectStudent(run.events.studentData[0])
  return run
}

beforeEach(() => {
  stack.splice(0)
  notices.alerts = []
  vi.spyOn(console, 'debug').mockReturnValue()
  const { sessions, pupils } = platform.state
  storeToken({ refresh_token: '', ...sessions.open(pupils[0]) })
  root.user = pupils[0].user
})

test('the chosen pupil is entered and stays until the app ends', async () => {
  const { events } = await choose('陈雨')
  expect(events.inputStudentName).toBe('陈雨桐(CHENYUTONG)')
  const own = localStorage.getItem('access_token')
  events.sureEnter()
  await vi.waitFor(() => expect(paths()).toEqual(['pages/home']))
  expect(root.user?.fullName).toBe('陈雨桐')
  expect(session.basicAuthHeaderValue).toBe(`mock ${sessionStorage.getItem('access_token')}`)
  expect(localStorage.getItem('access_token')).toBe(own)

  throughModeController().enterOwn()
  expect(session.basicAuthHeaderValue).toBe(`Bearer ${own}`)
  expect([root.user, sessionStorage.getItem('token_type')]).toEqual([null, null])
})

test.each<[string, number, object, string]>([
  ['/mock/access', 400, { code: '000000', message: '该学生还没有加入班级' }, '该学生还没有加入班级'],
  ['/mock/access', 403, {}, '只能穿透到学生账号'],
  ['/sec/users', 500, {}, '获取用户信息失败'],
  ['/mock/access', 0, {}, '网络异常~,操作失败'],
  ['/sec/users', 0, {}, '网络异常~,操作失败'],
])('when %s answers %i %j, everything stays as it was', async (path, status, body, text) => {
  const { events } = await choose('陈雨')
  const before = stored()
  platform.fail(path, status, { body })
  await events.sureEnter()
  expect(texts()).toEqual([text])
  expect(stored()).toEqual(before)
  expect(paths()).toEqual(['pages/throughAccount'])
})

test('leaving the page while a pupil is being entered keeps the own account', async () => {
  const { events, leave } = await choose('陈雨')
  const before = stored()
  platform.fail('/sec/users', 200, { delay: 60 })
  events.sureEnter()
  await vi.waitFor(() => expect(platform.sent('/sec/users')).toHaveLength(1), { interval: 5 })
  leave()
  await new Promise(resolve => setTimeout(resolve, 80))
  expect(stored()).toEqual(before)
})

test('only the newest text fills the list', async () => {
  const { events } = open()
  platform.fail('/passthrough/', 200, { delay: 30 })
  type(events, '陈')
  await type(events, '王浩')
  await new Promise(resolve => setTimeout(resolve, 50))
  expect(events.studentData.map(({ firstName }) => firstName)).toEqual(['王浩然'])

  events.selectStudent(events.studentData[0])
  await type(events, '')
  expect([events.studentData, events.isSelectOption]).toEqual([[], false])
})
