import type { EduyunUser } from '@/core/eduyunBindService'

const KEY = 'eduyunUserData'

/** Stores who scanned for the pages that follow, without the token of the answer. */
export const keepEduyunUser = ({ eduyunUserName, eduyunUserId, gender }: EduyunUser) =>
  sessionStorage.setItem(KEY, JSON.stringify({ eduyunUserName, eduyunUserId, gender }))

export const eduyunUser = () => JSON.parse(sessionStorage.getItem(KEY) ?? '{}') as EduyunUser
