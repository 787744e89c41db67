import { root } from './appState'
import { globalNavigator } from './navigator'
import { takeLeave } from './pupil'

/** The login form fills in the pupil's name, unless it was only a visit to somebody else's account. */
export async function logout() {
  const isVisit = sessionStorage.getItem('access_token')
  const user = root.user && { cellNumber: root.user.cellNumber, username: root.user.username }
  if (await takeLeave()) {
    await globalNavigator.resetToPage('pages/login', { data: { user: isVisit ? null : user } })
  }
}
