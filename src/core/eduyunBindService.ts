import { device } from '@/platform/device'
import { urlOf } from './config'
import { type Answer, http } from './http'
import type { TokenRecord } from './session'

/** A user of the education cloud. */
export interface EduyunUser {
  eduyunUserName: string
  eduyunUserId: string
  gender: unknown
}

interface SignIn {
  tokenType: string
  accessToken: string
}

/** Holds a token only when the account is linked to one of ours. */
type CheckAnswer = EduyunUser & Partial<SignIn> & { isTNUser: boolean }

const client = { platform: device.isIOS ? 'ios' : 'android', clientType: 'student' }

export const eduyunBindService = {
  eduyunCheckUser: (ticket: string) =>
    http.get<CheckAnswer>(urlOf('appStudentExtendPath', '/eduyun/checkUser', { ticket, ...client })),

  eduyunUsers: ({ eduyunUserName, eduyunUserId, gender }: EduyunUser) =>
    http.post<SignIn>(urlOf('appStudentExtendPath', '/eduyun/users'), {
      eduyunUsername: eduyunUserName,
      eduyunUserId,
      gender,
      ...client,
    }),

  eduyunUsersBinding: (
    { eduyunUserId, eduyunUserName }: EduyunUser,
    { username, password }: { username: string; password: string },
  ) =>
    http.post<SignIn>(urlOf('appStudentExtendPath', '/eduyun/users/binding'), {
      eduyunUserId,
      eduyunUserName,
      username,
      password,
      ...client,
    }),

  /** Tells the cloud of a sign-in by password. */
  eduyunRegistration: () => http.post(urlOf('appStudentExtendPath', '/sec/eduyun/registration'), client),
}

/** Without a refresh token: such a sign-in can't be renewed. */
export const tokenOf = ({ data }: Answer<Partial<SignIn>>): TokenRecord => ({
  token_type: data.tokenType ?? '',
  access_token: data.accessToken ?? '',
  refresh_token: '',
})
