import { expect, test } from 'vitest'
import { formProblem, tokenFailureText } from './loginTexts'

const WRONG_LOGIN = '登录失败，用户名或密码错误！'
const lockedAt = (hours: number, minutes: number) => new Date(2027, 0, 1, hours, minutes).getTime()

test.each([
  [401, undefined, WRONG_LOGIN],
  [400, { error_description: 'Authentication failed: not confirmed' }, WRONG_LOGIN],
  [400, { error_description: 'Bad grant' }, '登录失败，用户信息认证失败！'],
  [400, '', '登录失败，用户信息认证失败！'],
  [403, {}, '登录失败，无效的角色！'],
  [500, {}, '登录失败，网络连接错误！'],
  [-1, undefined, undefined],
  [400, { code: '01400999' }, '该账号已被锁定，请联系客服解锁'],
  [
    400,
    { code: '01400999', extras: { unlockTime: lockedAt(9, 5) } },
    '该账号已被锁定，9点05分自动解锁，或者联系客服解锁',
  ],
  [
    400,
    { code: '01400999', extras: { unlockTime: String(lockedAt(20, 30)) } },
    '该账号已被锁定，20点30分自动解锁，或者联系客服解锁',
  ],
])('a token refused with %i and %j reads %s', (status, data, text) => {
  expect(tokenFailureText({ status, data })).toBe(text)
})

test.each([
  ['', '', '用户名和密码不能为空！'],
  ['nibbo2027', '   ', '用户名和密码不能为空！'],
  ['nibbo1', 'Nibbo2027', '请输入7-20位用户名'],
  ['nibbo 1', 'Nibbo2027', undefined],
  ['n'.repeat(21), 'Nibbo2027', '请输入7-20位用户名'],
  ['nibbo2027', 'Nibbo20', '请输入8-20位密码'],
  ['nibbo2027', 'Nibbo202', undefined],
])('"%s" with "%s" is a form with the problem %s', (username, password, problem) => {
  expect(formProblem(username, password)).toBe(problem)
})
