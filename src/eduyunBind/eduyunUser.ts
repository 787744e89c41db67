import type { EduyunUser } from '@/core/eduyunBindService'

const KEY = 'eduyunUserData'

/** Who scanned, for the pages that follow. The answer's token is none of their business. */
export const keepEduyunUser = ({ eduyunUserName, eduyunUserId, gender }: EduyunUser) =>
  sessionStorage.setItem(KEY, JSON.stringify({ eduyunUserName, eduyunUserId, gender }))

export const eduyunUser = () => JSON.parse(sessionStorage.getItem(KEY) ?? '{}') as EduyunUser
