import { device } from './device'
import { leavePage } from './historyGuard'
import { onAppEvent } from './nativeEvents'

function onVisible(f: () => void) {
  const changed = () => document.visibilityState === 'visible' && f()
  document.addEventListener('visibilitychange', changed)
  return () => document.removeEventListener('visibilitychange', changed)
}

/** For a page that is being closed old browsers fire only `pagehide`, others both events. */
function onOutOfSight(f: () => void) {
  let isTold = false
  const changed = ({ type }: Event) => {
    const isGone = type === 'pagehide' || document.visibilityState === 'hidden'
    if (isGone && !isTold) f()
    isTold = isGone
  }
  document.addEventListener('visibilitychange', changed)
  window.addEventListener('pagehide', changed)
  return () => {
    document.removeEventListener('visibilitychange', changed)
    window.removeEventListener('pagehide', changed)
  }
}

let isClosing = false
window.addEventListener('pagehide', () => (isClosing = true), { capture: true })
window.addEventListener('pageshow', () => (isClosing = false))

export const lifecycle = {
  /** Always asynchronous: the code after the call runs first. */
  onReady(f: () => void) {
    if (document.readyState === 'loading') document.addEventListener('DOMContentLoaded', f, { once: true })
    else queueMicrotask(f)
  },

  /** Each of these returns the function that ends the listening. */
  onPause: (f: () => void) =>
    device.inApp ? onAppEvent(app => app.addListener('pause', f)) : onOutOfSight(f),
  onResume: (f: () => void) =>
    device.inApp ? onAppEvent(app => app.addListener('resume', f)) : onVisible(f),
  /** The browser closes the page: what is not sent at once is lost. */
  isClosing: () => isClosing,
  /** Also called for the link that started the app. In a browser `linkIn` finds one in the page's own address. */
  onLaunchLink(f: (link: string) => void, linkIn: (hash: string) => string) {
    if (device.inApp) return onAppEvent(app => app.addListener('appUrlOpen', ({ url }) => f(url)))
    function tell() {
      const { href, search, pathname, hash } = location
      const link = search ? href : linkIn(hash)
      if (!link) return
      // It counts once, however often the page is loaded again.
      history.replaceState(history.state, '', search ? pathname + hash : pathname)
      f(link)
    }
    addEventListener('hashchange', tell)
    tell()
    return () => removeEventListener('hashchange', tell)
  },

  async exitApp() {
    if (!device.inApp) return leavePage()
    const { App } = await import('@capacitor/app')
    await App.exitApp()
  },
}
