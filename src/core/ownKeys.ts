import type { User } from './appState'
import { broadcast } from './broadcast'
import { keep } from './storedRecord'

/** The prefix of new storage keys whose data belongs to one pupil. */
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

/** The next pupil must not find what this one has chosen, searched, seen or left half done. */
export function forgetOwnKeys() {
  for (const key of Object.keys(localStorage).filter(isOwn)) localStorage.removeItem(key)
  broadcast('signedOut')
}

/** Forgets the data of a former pupil who has not signed out. An answer without a pupil changes nothing. */
export function belongTo(user: User | null) {
  if (!user?.ubuserId) return
  const id = String(user.ubuserId)
  const former = localStorage.getItem('userid')
  if (former !== null && former !== id) forgetOwnKeys()
  keep('userid', id)
}
