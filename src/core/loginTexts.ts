import type { Failure } from './http'
import { isEmpty, twoDigits } from './util'

interface TokenRefusal {
  code?: string
  error_description?: string
  extras?: { unlockTime?: number | string }
}

const LOCKED = '01400999'
const WRONG_LOGIN = '登录失败，用户名或密码错误！'

/** What is wrong with the form, or nothing. Lengths count what was typed, blanks included. */
export function formProblem(username: string, password: string) {
  if (isEmpty(username) || isEmpty(password)) return '用户名和密码不能为空！'
  if (username.length < 7 || username.length > 20) return '请输入7-20位用户名'
  if (password.length < 8 || password.length > 20) return '请输入8-20位密码'
}

function lockText(unlockTime?: number | string) {
  if (isEmpty(unlockTime)) return '该账号已被锁定，请联系客服解锁'
  const time = new Date(Number(unlockTime))
  return `该账号已被锁定，${time.getHours()}点${twoDigits(time.getMinutes())}分自动解锁，或者联系客服解锁`
}

/** Nothing for a missing network, which has an alert of its own. */
export function tokenFailureText({ status, data }: Pick<Failure, 'status' | 'data'>) {
  const refusal = (data ?? {}) as TokenRefusal
  if (status === -1) return
  if (status === 401) return WRONG_LOGIN
  if (status === 403) return '登录失败，无效的角色！'
  if (status !== 400) return '登录失败，网络连接错误！'
  if (refusal.code === LOCKED) return lockText(refusal.extras?.unlockTime)
  return refusal.error_description?.includes('Authentication failed')
    ? WRONG_LOGIN
    : '登录失败，用户信息认证失败！'
}
