import { urlOf } from '@/core/config'
import { type Failure, http } from '@/core/http'
import type { TokenRecord } from '@/core/session'

export const bindPhoneService = {
  bindPhone: (param: { cellNumber: string; code: string }) =>
    http.post(urlOf('appStudentBasePath', '/sec/bindPhone'), param),

  unbindAndBindPhone: (param: { oldCellNumber: string; newCellNumber: string; newCellCode: string }) =>
    http.post(urlOf('appStudentBasePath', '/sec/unbindAndBindPhone'), param),
}

export const modifyPwdService = {
  changePassword: (param: { newPwd: string; oldPwd: string }) =>
    http.put<TokenRecord>(urlOf('appStudentExtendPath', '/sec/passwordsStudent'), param),

  reModifyPwd: (param: { newPwd: string; oldPwd: string }) =>
    http.post(urlOf('appStudentBasePath', '/sec/changePasswordDirectly'), param),

  forgetPwd: (param: { cellNumber: string; code: string; newPwd: string }) =>
    http.put(urlOf('appStudentExtendPath', '/passwords/forgotStudent'), { ...param, identity: 'student' }),
}

const TOLD_BY_SERVER = /^(0040002|014000[1-9]|0150001)$/

/** The server's own text about a refused password, if it is meant for the pupil. */
export function passwordRefusal(failure: unknown) {
  const { data } = failure as Failure<{ code?: string; usrMessage?: string }>
  return TOLD_BY_SERVER.test(data?.code ?? '') ? data?.usrMessage : undefined
}
