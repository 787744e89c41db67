import { root } from '@/core/appState'
import { globalNavigator } from '@/core/navigator'
import { forgetOwnKeys } from '@/core/ownKeys'
import { dropToken, restoreToken, session } from '@/core/session'

/** Lets the person choose between the own account and that of a pupil. */
export function throughModeController() {
  function enterOwn() {
    // Drops the token of another pupil's account, which would be used in place of the own.
    if (sessionStorage.getItem('token_type') === 'mock') {
      dropToken(sessionStorage)
      forgetOwnKeys()
      session.basicAuthHeaderValue = undefined
      root.user = null
    }
    globalNavigator.resetToPage(restoreToken() ? 'pages/home' : 'pages/login')
  }

  return { enterOwn, enterOther: () => globalNavigator.pushPage('pages/throughAccount') }
}
