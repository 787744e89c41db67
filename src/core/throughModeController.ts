import { root } from './appState'
import { globalNavigator } from './navigator'
import { dropToken, restoreToken, session } from './session'

/** Lets the person choose between the own account and that of a pupil. */
export function throughModeController() {
  function enterOwn() {
    // The pupil's sign-in has run out or is no longer wanted; it would otherwise speak for the own account.
    if (sessionStorage.getItem('token_type') === 'mock') {
      dropToken(sessionStorage)
      session.basicAuthHeaderValue = undefined
      root.user = null
    }
    globalNavigator.resetToPage(restoreToken() ? 'pages/home' : 'pages/login')
  }

  return { enterOwn, enterOther: () => globalNavigator.pushPage('pages/throughAccount') }
}
