import { expect, test, vi } from 'vitest'
import { root } from '@/core/appState'
import { userService } from '@/core/loginService'
import { globalNavigator } from '@/core/navigator'
import { rememberedLogin, rememberLogin } from '@/core/session'
import { beginAtLogin, openPage, PASSWORD, signInAs } from '@/testing/accounts'
import { usePlatform } from '@/testing/platform'
import { paths, texts } from '@/testing/seen'
import { personalInfoController } from '../gate/personalInfoController'
import { bindPhoneController } from './bindPhoneController'
import { forgetPasswordController } from './forgetPasswordController'
import { reModifyPwdController } from './reModifyPwdController'

const NEW = 'abcdefg1'
const FREE_NUMBER = '13900000001'
const platform = usePlatform()
const { sent } = platform
beginAtLogin('bindPhone', 'personalCenter/reModifyPwd')

const passwordOf = (username: string) =>
  platform.state.pupils.find(({ user }) => user.username === username)?.password

test.each([
  ['WANGHAORAN', 'pages/bindPhone'],
  ['HETIANYOU', 'pages/bindPhone'],
  ['ZHANGXINYI', 'pages/personalCenter/reModifyPwd'],
])('the gate leads %s to %s, and nobody counts as signed in meanwhile', async (name, path) => {
  const user = await signInAs(name)
  const events = openPage(personalInfoController, { oldPassword: PASSWORD })
  expect(root.user).toBeNull()
  events.sure()
  await vi.waitFor(() => expect(globalNavigator.topPage?.path).toBe(path))
  expect(globalNavigator.topPage?.data).toMatchObject({ oldPassword: PASSWORD, user })
})

async function bind(data: unknown, tel = FREE_NUMBER, code?: string) {
  const events = openPage(bindPhoneController, data)
  events.tel = tel
  events.sendcode()
  await vi.waitFor(() => expect(events.button.left).toBe(60))
  events.code = code ?? platform.state.codes.get(tel)?.message ?? ''
  await vi.waitFor(() => expect(events.isIncomplete).toBe(false))
  await events.nextStep()
  return events
}

test('whoever only lacked a phone number is at home once it is bound', async () => {
  const user = await signInAs('WANGHAORAN')
  root.user = null
  await bind({ channel: 'personalInfoPage', oldPassword: PASSWORD, user })
  await vi.waitFor(() => expect(paths()).toEqual(['pages/home']))
  expect(root.user).toMatchObject({ fullName: '王浩然', cellNumber: FREE_NUMBER })
})

test.each(['personalInfoPage', 'modifyPhonePage'])(
  'a binding (%s) whose answer got lost has worked',
  async channel => {
    const user = await signInAs(channel === 'modifyPhonePage' ? 'NIBBO2027' : 'WANGHAORAN')
    for (const path of ['/bindPhone', '/unbindAndBindPhone']) platform.fail(path, 0, { taken: true })
    await bind({ channel, oldPassword: PASSWORD, user })
    expect(texts()).toEqual(['手机号绑定成功'])
    expect(user.cellNumber).toBe(FREE_NUMBER)
  },
)

test('a refused first binding keeps the number and lets a new code be sent at once', async () => {
  const user = await signInAs('WANGHAORAN')
  const events = await bind({ channel: 'personalInfoPage', oldPassword: PASSWORD, user }, '13800000001')
  expect(texts()).toEqual(['此手机号已经绑定过用户'])
  expect(events).toMatchObject({ tel: '13800000001', code: '', button: { left: 0 } })
})

test('another number also becomes the name that the device signs in with', async () => {
  await signInAs('NIBBO2027')
  await rememberLogin('13800000001', PASSWORD)
  await bind({ channel: 'modifyPhonePage' })
  expect(root.user?.cellNumber).toBe(FREE_NUMBER)
  expect(await rememberedLogin()).toEqual({ username: FREE_NUMBER, password: PASSWORD })
})

test('a wrong code for another number has to be edited before it is sent again', async () => {
  await signInAs('NIBBO2027')
  const events = await bind({ channel: 'modifyPhonePage' }, FREE_NUMBER, 'none')
  expect(texts()).toEqual(['手机号的验证码无效或者过期'])
  expect(events.isIncomplete).toBe(true)
  events.code = '0000'
  await vi.waitFor(() => expect(events.isIncomplete).toBe(false))
})

test.each([
  ['12345', '请输入正确的电话号码'],
  ['', '请输入电话号码'],
])('no message goes to the number "%s"', (tel, text) => {
  const events = openPage(bindPhoneController, { channel: '' })
  events.tel = tel
  events.sendcode()
  expect(texts()).toEqual([text])
  expect(sent('/sendMessage')).toHaveLength(0)
})

test('after a change of their own will pupils go on, and the device knows the new password', async () => {
  await signInAs('NIBBO2027')
  await rememberLogin('nibbo2027', PASSWORD)
  const events = openPage(reModifyPwdController, { isOwnWish: true })
  Object.assign(events, { oldPwd: PASSWORD, newPwd: NEW, confirmPwd: NEW })
  await events.submit()
  await vi.waitFor(() => expect(paths()).toEqual(['pages/home']))
  expect(await rememberedLogin()).toEqual({ username: 'nibbo2027', password: NEW })
  expect((await userService.getUser()).status).toBe(200)
})

test("the login that the device remembers stays another pupil's", async () => {
  await signInAs('CHENYUTONG')
  await rememberLogin('nibbo2027', PASSWORD)
  const events = openPage(reModifyPwdController, { isOwnWish: true })
  Object.assign(events, { oldPwd: PASSWORD, newPwd: NEW, confirmPwd: NEW })
  await events.submit()
  expect(passwordOf('CHENYUTONG')).toBe(NEW)
  expect(await rememberedLogin()).toEqual({ username: 'nibbo2027', password: PASSWORD })
})

test('a first password goes without being typed again; put off, it leads home', async () => {
  const user = await signInAs('ZHANGXINYI')
  root.user = null
  await rememberLogin('zhangxinyi', PASSWORD)
  const events = openPage(reModifyPwdController, { oldPassword: PASSWORD, user })
  Object.assign(events, { newPwd: PASSWORD, confirmPwd: PASSWORD })
  await events.submit()
  Object.assign(events, { newPwd: NEW, confirmPwd: `${NEW}2` })
  await events.submit()
  expect(texts()).toEqual(['不允许与原密码相同', '两次密码输入不一致哟！'])
  expect(sent('/passwordsStudent')).toHaveLength(0)

  events.goHomePage()
  await vi.waitFor(() => expect(paths()).toEqual(['pages/home']))
  expect(root.user).toEqual(user)

  events.confirmPwd = NEW
  await events.submit()
  await vi.waitFor(() => expect(globalNavigator.topPage?.data).toEqual({ user }))
  expect(await rememberedLogin()).toEqual({ username: 'zhangxinyi', password: '' })
})

test('a first password whose answer got lost has changed', async () => {
  const user = await signInAs('ZHANGXINYI')
  root.user = null
  platform.fail('/passwordsStudent', 0, { taken: true })
  const events = openPage(reModifyPwdController, { oldPassword: PASSWORD, user })
  Object.assign(events, { newPwd: NEW, confirmPwd: NEW })
  await events.submit()
  expect([passwordOf('ZHANGXINYI'), texts()]).toEqual([NEW, ['新密码设置成功，要记住哦~']])
})

test('a password whose answer got lost can be changed into yet another one', async () => {
  await signInAs('NIBBO2027')
  platform.fail('/passwordsStudent', 0, { taken: true })
  platform.fail('/token/access', 0)
  const events = openPage(reModifyPwdController, { isOwnWish: true })
  Object.assign(events, { oldPwd: PASSWORD, newPwd: NEW, confirmPwd: NEW })
  await events.submit()
  const another = `${NEW}x`
  Object.assign(events, { newPwd: another, confirmPwd: another })
  await events.submit()
  expect(passwordOf('NIBBO2027')).toBe(another)
})

test.each([
  [400, { code: '0140003', usrMessage: '新密码太简单' }, ['新密码太简单'], ''],
  [500, {}, ['修改密码失败!'], ''],
  [0, {}, ['网络异常~,操作失败'], NEW],
])('a change refused with %i and %j says %j', async (status, body, said, left) => {
  await signInAs('NIBBO2027')
  platform.fail('/passwordsStudent', status, { body })
  const events = openPage(reModifyPwdController, { isOwnWish: true })
  Object.assign(events, { oldPwd: PASSWORD, newPwd: NEW, confirmPwd: NEW })
  await events.submit()
  expect(texts()).toEqual(said)
  expect(events).toMatchObject({ newPwd: left })
})

async function reset() {
  const events = openPage(forgetPasswordController)
  events.tel = '13800000001'
  events.sendcode()
  await vi.waitFor(() => expect(events.button.left).toBe(60))
  Object.assign(events, { code: platform.state.codes.get('13800000001')?.message, password: NEW })
  await vi.waitFor(() => expect(events.isIncomplete).toBe(false))
  await events.nextStep()
  return events
}

test('a new password by message: the device forgets the old one and keeps the name', async () => {
  await rememberLogin('nibbo2027', PASSWORD)
  await reset()
  await vi.waitFor(() => expect(paths()).toEqual(['pages/login']))
  expect(passwordOf('NIBBO2027')).toBe(NEW)
  expect(await rememberedLogin()).toEqual({ username: 'nibbo2027', password: '' })
})

test('a new password by message counts also when its answer got lost', async () => {
  platform.fail('/forgotStudent', 0, { taken: true })
  await reset()
  expect(texts()).toEqual(['新密码修改成功，请用新密码进行登录'])
})

test.each([
  [
    400,
    { code: '0140003', usrMessage: '新密码太简单' },
    '新密码太简单',
    { password: NEW, isIncomplete: true },
  ],
  [500, {}, '密码修改失败', { password: '', button: { left: 0 } }],
  [0, {}, '网络异常~,操作失败', { password: NEW, isIncomplete: false }],
])('a reset refused with %i and %j takes nothing from the device', async (status, body, text, form) => {
  await rememberLogin('nibbo2027', PASSWORD)
  platform.fail('/forgotStudent', status, { body })
  const events = await reset()
  expect(texts()).toEqual([text])
  expect(events).toMatchObject(form)
  expect(await rememberedLogin()).toEqual({ username: 'nibbo2027', password: PASSWORD })
})

test('a number without an account is told so', async () => {
  const events = openPage(forgetPasswordController)
  events.tel = FREE_NUMBER
  events.sendcode()
  await vi.waitFor(() => expect(texts()).toEqual(['此手机号没有绑定账号']))
  expect(events.button).toMatchObject({ busy: false, left: 0 })
})
