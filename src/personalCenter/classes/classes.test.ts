import { beforeEach, expect, test, vi } from 'vitest'
import { question } from '@/common-components/dialogs/asking'
import { type ClassRecord, root } from '@/core/appState'
import { listen } from '@/core/broadcast'
import { globalNavigator } from '@/core/navigator'
import { notices } from '@/core/notices'
import { usePlatform } from '@/testing/platform'
import { runPage } from '@/testing/runPage'
import { press, texts } from '@/testing/seen'
import { addNewClassController } from './addNewClassController'
import { classListController } from './classListController'
import { modifyClassController } from './modifyClassController'

const platform = usePlatform()
const [HIM, HER, NEWCOMER] = [0, 1, 13]

let told: string[]
beforeEach(() => {
  told = []
  notices.alerts = []
  vi.spyOn(globalNavigator, 'close')
  vi.spyOn(console, 'debug').mockReturnValue()
  const ends = [
    listen('refresh_user_auth', () => told.push('refresh_user_auth')),
    listen('currentItem', ({ channel = '' }) => told.push(channel)),
  ]
  return () => {
    question.value?.answer()
    for (const end of ends) end()
  }
})

const classIds = () => root.user?.classList.map(({ globalSessionId }) => globalSessionId)

/** Types the code and, where a class is found, agrees to join it. */
async function join(pupil: number, code: string) {
  platform.signIn(pupil)
  // The app knows the record that the server gave it, not the server's own.
  root.user = structuredClone(platform.state.pupils[pupil].user)
  const { events, leave } = runPage(addNewClassController)
  events.newClassCode = code
  const done = events.addNewClass()
  await vi.waitFor(() => expect(question.value).toBeDefined())
  if (question.value?.name) {
    await press('加入')
    await done
  }
  return { done, said: question.value?.text, leave }
}

test('another class asks whether it shall be the default one', async () => {
  const { said, leave } = await join(HER, '420202')
  expect(said).toBe('新班级加入成功，请确认是否将新加入的班级设置为排行榜默认班级')
  expect([classIds(), told]).toEqual([[860142, 860177], ['refresh_user_auth']])
  await press('是')
  await vi.waitFor(() =>
    expect(root.user?.classDft).toMatchObject({
      gradeName: '七年',
      className: '英语兴趣班（周三、周五放学后）',
    }),
  )
  expect(told).toHaveLength(2)
  expect(globalNavigator.close).toHaveBeenCalledOnce()
  leave()
})

test('whoever wants to keep the default class does so', async () => {
  const { leave } = await join(HER, '420202')
  await press('否')
  await vi.waitFor(() => expect(globalNavigator.close).toHaveBeenCalledOnce())
  expect(platform.sent('/defaultGlobalSessionId')).toEqual([])
  leave()
})

test('the first class becomes the default one by itself', async () => {
  const { said, leave } = await join(NEWCOMER, '420201')
  expect([said, classIds()]).toEqual(['加入班级成功！', [860142]])
  await vi.waitFor(() => expect(root.user?.classDft?.globalSessionId).toBe(860142))
  leave()
})

test.each([
  ['420201', '你已在此班级中'],
  ['420203', '该班级号对应的班级被老师设置为不可加入，请询问老师'],
  ['420204', '该班级人员已满'],
  ['1', '班级号不存在，请询问老师，班级号今日还剩下4次尝试机会'],
])('the code %s is refused: %s', async (code, text) => {
  const { done, said, leave } = await join(HIM, code)
  expect([said, classIds()]).toEqual([text, [860142, 860177]])
  await press('好')
  await done
  expect(globalNavigator.close).not.toHaveBeenCalled()
  leave()
})

test('a class whose answer was lost is there all the same', async () => {
  platform.fail('/enrollInClass', 0, { taken: true })
  const first = await join(HER, '420202')
  expect([first.said, told]).toEqual([undefined, []])
  first.leave()
  const { said, leave } = await join(HER, '420202')
  expect([said, told]).toEqual(['你已在此班级中', ['refresh_user_auth']])
  leave()
})

test('after too many wrong codes the page closes', async () => {
  platform.fail('/getValidateSession', 400, { body: { code: 'REG000001' } })
  const { done, leave } = await join(HIM, '420205')
  await press('好')
  await done
  expect(globalNavigator.close).toHaveBeenCalledOnce()
  leave()
})

test('a chosen default class is stored also when the page has gone', async () => {
  const { user } = platform.signIn()
  const { events, leave } = runPage(modifyClassController, { item: user.classList[1] })
  expect(events.isDefault).toBe(false)
  const stored = events.setDefault()
  events.setDefault()
  leave()
  await stored
  expect([root.user?.classDft?.globalSessionId, events.isDefault, told]).toEqual([
    860177,
    true,
    ['setDefaultClass'],
  ])
  expect(platform.sent('/defaultGlobalSessionId')).toHaveLength(1)

  platform.fail('/defaultGlobalSessionId', 500)
  await runPage(modifyClassController, { item: user.classList[0] }).events.setDefault()
  expect([root.user?.classDft?.globalSessionId, told.length]).toEqual([860177, 1])
  expect(texts()).toEqual(['默认班级没有保存，请再试一次'])
})

test('classmates that did not come are asked for again', async () => {
  const { user } = platform.signIn()
  platform.fail('/classStudents', 500)
  const { events, leave } = runPage(modifyClassController, { item: user.classList[0] })
  const { classmates } = events
  await vi.waitFor(() => expect(classmates.failed).toBe(true))
  await classmates.ask()
  expect(classmates.data?.map(({ fullName }) => fullName)).toContain('倪小波')
  leave()
})

test('long names are cut, and the list is what the platform knows by now', async () => {
  const { user } = platform.signIn()
  const named = (className: string) =>
    ({ ...user.classList[0], className, school: null }) as unknown as ClassRecord
  root.user = { ...user, classList: ['一二三四五六七八九十甲乙', '一二三四五六七八九十甲乙丙'].map(named) }
  const { events, leave } = runPage(classListController)
  expect(events.classes.map(({ name }) => name)).toEqual([
    '七年级一二三四五六七八九十甲乙',
    '七年级一二三四五六七八九十甲乙...',
  ])
  await vi.waitFor(() => expect(classIds()).toEqual([860142, 860177]))
  leave()
})
