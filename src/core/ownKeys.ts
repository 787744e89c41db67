import type { User } from './appState'
import { keep } from './storedRecord'

/** What a room keeps for one pupil under a new key begins with this. */
export const OWN = 'own.'

/** Older keys of the same kind. */
const OWN_KEYS = new Set([
  'userid',
  'subject',
  'localData',
  'errorBookChooseApp_1',
  'errorBookChooseApp_2',
  'errorBookChooseApp_3',
  'practiceSelectClass',
  'practiceSelectSubject',
  'practiceSelectBook',
  'unitAlertDialog',
  'classAchievementAlertDialog',
  'needShowClassNotice',
  'isShowEyeProtect',
  'modelIdentity',
  'writeFlag',
  'historySearchContent',
  'WeChatFamilyDigLeaveTime',
])

const LEVELS = /vocabularyEliminateTemplateData|vocabularyConnectTemplateData|selfStudyReadingTemlateData/

const isOwn = (key: string) => key.startsWith(OWN) || OWN_KEYS.has(key) || LEVELS.test(key)

/** What one pupil has chosen, searched, seen or left half done must not meet the next. */
export function forgetOwnKeys() {
  for (const key of Object.keys(localStorage).filter(isOwn)) localStorage.removeItem(key)
}

/** Another pupil may come without a sign-out in between. An answer that names nobody changes nothing. */
export function belongTo(user: User | null) {
  if (!user?.ubuserId) return
  const id = String(user.ubuserId)
  const former = localStorage.getItem('userid')
  if (former !== null && former !== id) forgetOwnKeys()
  keep('userid', id)
}
