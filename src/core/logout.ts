import { promiseTimeout } from '@vueuse/core'
import { credentials } from '@/platform/credentials'
import { push } from '@/platform/push'
import { root } from './appState'
import { broadcast } from './broadcast'
import { pushMessagesService } from './loginService'
import { globalNavigator } from './navigator'
import { loadingModal } from './notices'
import { dropLevels, signOut } from './session'

/** What belongs to one pupil and must not meet the next. The user name stays for the login form. */
const OWN_KEYS = [
  ...[
    'userid',
    'subject',
    'localData',
    'errorBookChooseApp_1',
    'errorBookChooseApp_2',
    'errorBookChooseApp_3',
  ],
  ...['practiceSelectClass', 'practiceSelectSubject', 'practiceSelectBook', 'unitAlertDialog'],
  ...['classAchievementAlertDialog', 'needShowClassNotice', 'isShowEyeProtect', 'modelIdentity', 'writeFlag'],
  'historySearchContent',
]

/** The push provider may never answer. */
const ASK_WITHIN = 3000
/** Answers of a test that haven't arrived by then wait for their pupil. */
const WORK_WITHIN = 8000

/** Only a sign-in by hand has asked for the id: after a start with a stored session it has to be found out. */
async function unbindDevice() {
  const id = root.registrationID || (await Promise.race([push.registrationId(), promiseTimeout(ASK_WITHIN)]))
  if (id) await pushMessagesService.unBindEquipment(id)
}

/** What needs the session comes first; whatever becomes of it, the pupil is signed out. */
export async function logout() {
  const lastWork: Promise<unknown>[] = [unbindDevice()]
  broadcast('signingOut', lastWork)
  await loadingModal.during(Promise.race([Promise.allSettled(lastWork), promiseTimeout(WORK_WITHIN)]))
  await clearUserInfo()
}

async function clearUserInfo() {
  const passedThrough = sessionStorage.getItem('access_token')
  // The login form fills in a name from these two.
  const user = root.user && { cellNumber: root.user.cellNumber, username: root.user.username }
  await credentials.forget()
  signOut()
  for (const key of ['loginRole', 'eduyunUserData']) sessionStorage.removeItem(key)
  for (const key of OWN_KEYS) localStorage.removeItem(key)
  dropLevels()
  root.user = null
  await globalNavigator.resetToPage('pages/login', { data: { user: passedThrough ? null : user } })
}
