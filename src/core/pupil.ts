import { promiseTimeout } from '@vueuse/core'
import { nextTick } from 'vue'
import { credentials } from '@/platform/credentials'
import { root, type User } from './appState'
import { takeBackButton } from './backStack'
import { broadcast } from './broadcast'
import { bindDevice, unbindDevice } from './deviceBinding'
import { globalNavigator, type Page } from './navigator'
import { askAlert, loadingModal } from './notices'
import { belongTo, forgetOwnKeys, OWN } from './ownKeys'
import {
  forgetLogin,
  isNameOf,
  rememberLogin,
  replaceToken,
  signOut,
  storeToken,
  type TokenRecord,
} from './session'
import { type LoginAboveWork, loginAboveWork } from './sessionRules'
import { keep } from './storedRecord'

/** Stands there while a pupil takes leave: whoever closes the app meanwhile has left all the same. */
const LEAVING = `${OWN}isLeaving`

/** Answers that haven't arrived by then may get lost. */
const WITHIN = 8000

const isSignedIn = (user: User | null) => user !== null && user.ubuserId === root.user?.ubuserId

/** A session that has ended sends nothing any more. */
const duringLeave = (work: Promise<unknown>) =>
  loadingModal.during(Promise.race([work, promiseTimeout(loginAboveWork() ? 0 : WITHIN)]))

/** Sends what still has to reach the server in this pupil's name, and tells whether it has arrived. */
async function sendWork() {
  const lastWork: Promise<unknown>[] = []
  broadcast('signingOut', lastWork)
  let hasArrived = false
  const arrival = Promise.all(lastWork).then(
    () => {
      hasArrived = true
    },
    () => {},
  )
  await duringLeave(arrival)
  return hasArrived
}

/** Before anybody else comes in: false when the pupil would rather wait until all answers have arrived. */
export async function finishWork() {
  const release = takeBackButton(() => {})
  const maySwitch =
    (await sendWork()) || (await askAlert('还有答案没有传上去，现在退出可能会丢失', ['再等等', '退出']))
  release()
  return maySwitch
}

/** Nothing of the pupil stays on the device but a name for the login form. */
function forgetPupil() {
  signOut()
  for (const key of ['loginRole', 'eduyunUserData']) sessionStorage.removeItem(key)
  forgetOwnKeys()
  root.user = null
  credentials.forget()
}

/** The pages of whoever was here before. */
function formerPages() {
  const { pages } = globalNavigator
  const login = loginAboveWork()
  if (login) return pages.slice(0, pages.indexOf(login))
  return root.user ? pages.slice(0, -1) : []
}

/** The pupil goes, unless there is work to wait for: then everything stays as it was. */
export async function takeLeave() {
  keep(LEAVING, 'true')
  if (!(await finishWork())) {
    localStorage.removeItem(LEAVING)
    return false
  }
  await duringLeave(unbindDevice())
  forgetPupil()
  return true
}

/** At the start of the app, before anybody reads what is stored. */
export function finishLeave() {
  if (localStorage.getItem(LEAVING)) forgetPupil()
}

/**
 * Every way in ends here. Whoever was signed in before takes leave first, and until then all requests go out in that
 * name; false when that pupil would rather wait. Without a record home asks for it. Only a sign-in by password brings
 * a login; one that the device remembers stays if it is this pupil's.
 */
export async function signInAs(
  token: TokenRecord,
  user: User | null,
  login?: { username: string; password: string },
) {
  const goesOn = isSignedIn(user)
  if (!goesOn) {
    const former = formerPages()
    if (root.user && !(await takeLeave())) return false
    // No way leads back to them, and nothing there goes on in another name.
    for (const page of former) globalNavigator.close(page)
    await nextTick()
  }
  if (goesOn) replaceToken(token)
  else {
    storeToken(token)
    root.user = user
  }
  belongTo(user)
  // Nobody waits for the protected store.
  if (login) rememberLogin(login.username, login.password)
  else if (!user || !isNameOf(localStorage.getItem('username') ?? '', user)) forgetLogin()
  if (user) bindDevice(user)
  return true
}

function closeFrom(page: Page) {
  const { pages, close } = globalNavigator
  for (const each of pages.slice(pages.indexOf(page)).reverse()) close(each)
}

/** Back to the login that stands above a pupil's work, else to a new one. */
export function backToLogin() {
  const login = loginAboveWork()
  const above = login && globalNavigator.pages[globalNavigator.pages.indexOf(login) + 1]
  if (above) closeFrom(above)
  else globalNavigator.resetToPage('pages/login')
}

/** For sign-ins from outside: leads back to the work that has waited for this pupil, else home. */
export async function enterAs(token: TokenRecord, user: User | null) {
  const login = isSignedIn(user) ? loginAboveWork() : undefined
  if (!(await signInAs(token, user))) return
  if (!login) return globalNavigator.resetToPage('pages/home', { data: { channel: 'noLogin' } })
  ;(login.data as LoginAboveWork).signedInAgain(true)
  closeFrom(login)
}
