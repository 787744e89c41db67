import type { EduyunUser } from '@/core/eduyunBindService'
import { globalNavigator } from '@/core/navigator'
import { storeToken, type TokenRecord } from '@/core/session'

const KEY = 'eduyunUserData'

/** Who scanned, for the pages that follow. The answer's token is none of their business. */
export const keepEduyunUser = ({ eduyunUserName, eduyunUserId, gender }: EduyunUser) =>
  sessionStorage.setItem(KEY, JSON.stringify({ eduyunUserName, eduyunUserId, gender }))

export const eduyunUser = () => JSON.parse(sessionStorage.getItem(KEY) ?? '{}') as EduyunUser

/** Every road through the education cloud ends here. */
export function enterHome(token: TokenRecord) {
  storeToken(token)
  return globalNavigator.resetToPage('pages/home', { data: { channel: 'noLogin' } })
}
