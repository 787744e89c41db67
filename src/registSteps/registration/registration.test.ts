/*
 * Runs the registration controllers against a simulated platform and checks what the pupil sees
 * and which requests go out. `openPage` starts a controller, `sent` lists the requests to a path,
 * and `platform.fail` sets a special answer for one. Most of the work is asynchronous, so the
 * tests wait for a visible state before they take the next step. `openMessage` and `openPerson`
 * bring a test straight to the later steps, and `messageTo` reads the code that the simulated
 * server has issued.
 */
import { expect, test, vi } from 'vitest'
import { question } from '@/common-components/dialogs/asking'
import { root, type User } from '@/core/appState'
import { pressBack } from '@/core/backStack'
import { globalNavigator } from '@/core/navigator'
import { notices } from '@/core/notices'
import { rememberedLogin, session } from '@/core/session'
import { beginAtLogin, openPage } from '@/testing/accounts'
import { usePlatform } from '@/testing/platform'
import { paths, press, texts } from '@/testing/seen'
import { obeysPasswordRule } from '../passwordRule'
import { improvePerInformationController } from './improvePerInformationController'
import { verifyMessageCodeController } from './verifyMessageCodeController'
import { verifyTelephoneController } from './verifyTelephoneController'

const PHONE = '13900000001'
const platform = usePlatform()
const { sent } = platform
beginAtLogin('registSteps/verifyMessageCode', 'registSteps/setPassword')

// The edges of the rule: 7 characters fail and 8 pass, 20 pass and 21 fail. Full-width letters are
// allowed but do not count as the required letter, so "ａｂｃｄｅｆｇ1" fails, while "ab c.ｄ①1" passes
// thanks to its plain a, b and c.
test.each([
  ['abcdefgh', false],
  ['12345678', false],
  ['abcdef1', false],
  ['abcdefg0', true],
  ['ab c.ｄ①1', true],
  ['ａｂｃｄｅｆｇ1', false],
  ['abcdefg1中', false],
  ['a1'.repeat(10), true],
  [`${'a1'.repeat(10)}a`, false],
])('the password "%s" obeys the rule: %s', (password, obeys) => {
  expect(obeysPasswordRule(password)).toBe(obeys)
})

test('the picture belongs to the number that stands in the field', async () => {
  const events = openPage(verifyTelephoneController)
  // The answer takes 50 ms, which leaves time to shorten the number while the request is open.
  // After 80 ms the late picture has arrived and must not be shown.
  platform.fail('/graphicCode', 200, { delay: 50 })
  events.phone = PHONE
  await vi.waitFor(() => expect(sent('/graphicCode')).toHaveLength(1))
  events.phone = '1390000000'
  await new Promise(later => setTimeout(later, 80))
  expect(events.codeImgUrl).toBe('')
  events.checkPhone()
  expect(events.telTip).toBe('手机号有误，请输入正确11位手机号')
  // Eleven digits, but with a wrong first one: the tip appears and no second picture is requested.
  events.phone = '23900000001'
  await vi.waitFor(() => expect(events.telTip).not.toBe(''))
  expect(sent('/graphicCode')).toHaveLength(1)
})

test('the last pictures of a day are counted down, then there are none', async () => {
  const events = openPage(verifyTelephoneController)
  events.phone = PHONE
  const told: (string | undefined)[] = []
  for (let count = 1; count <= 11; count++) {
    // The first picture comes from entering the number, so refreshing starts with the second
    // round.
    if (count > 1) events.refreshCode()
    await vi.waitFor(() => expect(sent('/graphicCode')).toHaveLength(count))
    await new Promise(later => setTimeout(later, 5))
    told.push(question.value?.text)
  }
  // Drops the first six rounds. Round 7 is still silent, 8 and 9 count down, 10 announces the end,
  // and 11 is refused.
  expect(told.slice(6)).toEqual([
    undefined,
    '字母验证码今日还剩下2次刷新机会',
    '字母验证码今日还剩下1次刷新机会',
    '字母验证码今日刷新次数已用尽',
    '您的刷新过于频繁，已被系统禁止刷新，请明日再试~',
  ])
  expect(events.codeImgUrl).toBe('')
})

test('two taps send one message', async () => {
  const events = openPage(verifyTelephoneController)
  events.phone = PHONE
  await vi.waitFor(() => expect(events.codeImgUrl).not.toBe(''))
  Object.assign(events, { code: platform.state.codes.get(PHONE)?.picture, agreeProtocol: true })
  // Both calls are made without waiting, so the second meets the first still at work.
  events.nextStep()
  events.nextStep()
  await vi.waitFor(() => expect(paths()).toContain('pages/registSteps/verifyMessageCode'))
  expect([sent('/checkGraphicCode').length, paths().length]).toEqual([1, 3])
})

const openMessage = (telephone = PHONE) =>
  openPage(verifyMessageCodeController, { telephone, refreshCode: vi.fn() })

/**
 * The code exists only after the simulated server has handled the request, hence the wait.
 */
const messageTo = async (phone: string) => {
  await vi.waitFor(() => expect(platform.state.codes.get(phone)?.message).toBeDefined())
  return platform.state.codes.get(phone)?.message as string
}

test('a wrong code empties the boxes, the right one leads on, and the way back finds them usable', async () => {
  const events = openMessage()
  const right = await messageTo(PHONE)
  // Picks a code that is certain to be wrong, even if the right one happens to be "0000".
  events.code = right === '0000' ? '1111' : '0000'
  await vi.waitFor(() => expect(events.note?.text).toBe('验证码无效'))
  expect(events.isCheckCode).toBe(true)
  // The note stays for 1000 ms, as long as `waitFor` waits by default, so the limit is raised.
  await vi.waitFor(() => expect(events).toMatchObject({ code: '', isCheckCode: false }), 1500)

  events.code = right
  await vi.waitFor(() => expect(globalNavigator.topPage?.data).toEqual({ cellNumber: PHONE }))
  // Reports the next page as entered; after that the boxes behind it have to be empty and enabled
  // again.
  globalNavigator.topPage?.entered()
  await vi.waitFor(() => expect(events).toMatchObject({ code: '', isCheckCode: false }))
})

test('a code that is quicker than the answer does no harm', async () => {
  // Holds back the answer to the sending for 60 ms, so the code is checked while `sending` is
  // still true.
  platform.fail('/sendMessage', 200, { delay: 60 })
  const events = openMessage()
  events.code = '0000'
  await vi.waitFor(() => expect(sent('/checkMessageCode')).toHaveLength(1))
  await vi.waitFor(() => expect(events.sending).toBe(false))
})

test('whoever has an account already may go to the login', async () => {
  const events = openMessage('13800000001')
  events.code = await messageTo('13800000001')
  await vi.waitFor(() => expect(question.value?.text).toContain('【倪小波】'))
  await press('是，去登录')
  await vi.waitFor(() => expect(paths()).toEqual(['pages/login']))
})

test('too many messages leave the boxes usable, since an earlier code still counts', async () => {
  platform.fail('/sendMessage', 400, { body: { code: '业务限流' } })
  openMessage()
  await vi.waitFor(() => expect(notices.toast).toBe('验证码发得太频繁，请稍后再试'))
  // The limit is told by a toast alone; a question would stand in the way of typing the earlier
  // code.
  expect(question.value).toBeUndefined()
})

test('without a network one alert says so, and the message can be asked for again at once', async () => {
  platform.fail('/sendMessage', 0)
  const events = openMessage()
  await vi.waitFor(() => expect(events.second).toBe(0))
  expect([texts(), question.value]).toEqual([['网络异常~,操作失败'], undefined])
  await events.resend()
  // The second request succeeds and starts the countdown, which the failed one had left at 0.
  expect(events.second).toBe(59)
})

test('a message that is not sent says why, and can be asked for again at once', async () => {
  vi.spyOn(window, 'open').mockReturnValue(null)
  // Two failures in a row: the first shows the general text, the second the server's `devMsg`. The
  // third request goes through and starts the countdown.
  platform.fail('/sendMessage', 500, { times: 2, body: { devMsg: '短信服务维护中' } })
  const events = openMessage()
  await vi.waitFor(() => expect(question.value?.text).toBe('系统错误，请联系客服'))
  await press('联系客服')
  expect(events.second).toBe(0)
  await events.resend()
  expect(question.value?.text).toBe('短信服务维护中')
  await events.resend()
  expect(events.second).toBe(59)
})

/**
 * Requests and confirms the phone code by direct calls, without the earlier controllers, then
 * opens the last form completely filled in.
 */
async function openPerson(classcode = '420201') {
  const query = { phoneNumber: PHONE, ubUserSMSConfigId: '1' }
  const get = (path: string, more = {}) =>
    fetch(`https://www.example.test${path}?${new URLSearchParams({ ...query, ...more })}`)
  await get('/api/cms-infra/v1/sendMessage')
  await get('/api/app-student/v2/register/checkMessageCode', { code: await messageTo(PHONE) })
  const events = openPage(improvePerInformationController, { password: 'abcdefg1', cellNumber: PHONE })
  // Months count from 0, so this is 6 May 2017, or 1494028800 seconds in the request.
  const birthday = Date.UTC(2017, 4, 6)
  Object.assign(events, { classcode, username: '叶知秋', sexType: 'girl', birthday })
  return events
}

test('a new account is signed in and remembered; nothing of the pupil before is left', async () => {
  const events = await openPerson()
  // Stands for the pupil who used the app before; signing in has to clear it.
  root.user = { fullName: '倪小波' } as User
  events.nextStep()
  await press('加入')
  // Home opens only after the success note has stood for 1000 ms, so the default limit would be
  // too short.
  await vi.waitFor(() => expect(paths()).toEqual(['pages/home']), 2000)
  expect(sent('/studentRegister')[0].body).toMatchObject({
    gender: 2,
    date: '1494028800',
    firstName: '叶知秋',
  })
  expect(await rememberedLogin()).toEqual({ username: PHONE, password: 'abcdefg1' })
  expect(localStorage.getItem('access_token')).not.toBe('')
  expect(root.user).toBeNull()
})

test('an account without its class is not made twice', async () => {
  const events = await openPerson()
  platform.fail('/enrollInClass', 500)
  events.nextStep()
  await press('加入')
  await vi.waitFor(() => expect(question.value?.text).toBe('账号已注册成功，班级加入失败，请联系客服'))
  // Declines the offer of help, which leaves the form open for a second try.
  question.value?.answer()
  events.nextStep()
  await press('加入')
  await vi.waitFor(() => expect(paths()).toEqual(['pages/home']), 2000)
  // One registration but two enrolments: the second try reuses the stored account.
  expect([sent('/studentRegister').length, sent('/enrollInClass').length]).toEqual([1, 2])
})

// In the first case the look right after the lost answer finds the account. In the second that
// look fails as well, so the account is found only at the start of the next try.
test.each([
  ['the next look', []],
  ['the next try', ['/token/access']],
])('an account whose answer got lost is found by %s', async (_, unanswered) => {
  const events = await openPerson()
  platform.fail('/studentRegister', 0, { taken: true })
  for (const path of unanswered) platform.fail(path, 0)
  events.nextStep()
  await press('加入')
  if (unanswered.length) {
    await vi.waitFor(() => expect(texts()).toEqual(['网络异常~,操作失败']))
    // `nextStep` returns at once while `isBusy` is true, so the second try has to wait for the
    // first to end.
    await vi.waitFor(() => expect(events.isBusy).toBe(false))
    events.nextStep()
    await press('加入')
  }
  await vi.waitFor(() => expect(paths()).toEqual(['pages/home']), 2000)
  // The outage is told only in the case that needs a second try, so the number of alerts equals
  // that of the unanswered paths: 0 or 1.
  expect([sent('/studentRegister').length, texts().length]).toEqual([1, unanswered.length])
  expect(platform.state.pupils.at(-1)?.user.classList).toHaveLength(1)
})

test('once there is an account the back button leads home, not into a second registration', async () => {
  const pressed = vi.spyOn(globalNavigator, 'resetToPage')
  const events = await openPerson()
  platform.fail('/enrollInClass', 500)
  events.nextStep()
  await press('加入')
  await vi.waitFor(() => expect(question.value?.text).toContain('班级加入失败'))
  // By now the pupil is signed in, so the back button goes home instead of closing the page.
  pressBack()
  await vi.waitFor(() => expect(pressed).toHaveBeenCalledWith('pages/home'))
})

// "999%9" is searched for as "9999", because the controller strips the sign from the field.
test.each([
  ['420203', '该班级号对应的班级被老师设置为不可加入，请询问老师'],
  ['999%9', '班级号不存在，请询问老师，班级号今日还剩下4次尝试机会'],
])('the class code %s tells: %s', async (code, text) => {
  const events = await openPerson(code)
  events.nextStep()
  await vi.waitFor(() => expect(question.value?.text).toBe(text))
  expect(events.classcode).not.toContain('%')
})

test('wrong class codes are counted, and the sixth is not even looked at', async () => {
  const events = await openPerson('1')
  const told: (string | undefined)[] = []
  for (let count = 0; count < 6; count++) {
    // Not awaited yet: the step ends only when its question has been answered, further down in the
    // loop.
    const step = events.nextStep()
    await vi.waitFor(() => expect(question.value).toBeDefined())
    told.push(question.value?.text)
    question.value?.answer(true)
    await step
  }
  // Keeps rounds 5 and 6: the fifth wrong code uses up the day's tries, the sixth meets the block.
  expect(told.slice(4)).toEqual([
    '班级号不存在，请询问老师，班级号今日尝试机会已用尽',
    '你今日班级号已错误5次，请明日再尝试',
  ])
})

test('a class that is full makes no account', async () => {
  const events = await openPerson('420204')
  events.nextStep()
  await press('加入')
  await vi.waitFor(() => expect(question.value?.text).toBe('该班级人员已满'))
  expect(events.isBusy).toBe(false)
  // No header has been set, so the refused registration has signed nobody in.
  expect(session.basicAuthHeaderValue).toBeUndefined()
})
