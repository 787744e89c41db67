import { device } from './device'
import { leavePage } from './historyGuard'
import { onAppEvent } from './nativeEvents'

function onVisibility(state: DocumentVisibilityState, f: () => void) {
  const changed = () => document.visibilityState === state && f()
  document.addEventListener('visibilitychange', changed)
  return () => document.removeEventListener('visibilitychange', changed)
}

export const lifecycle = {
  /** Never calls back at once: what follows in the caller runs first. */
  onReady(f: () => void) {
    if (document.readyState === 'loading') document.addEventListener('DOMContentLoaded', f, { once: true })
    else queueMicrotask(f)
  },

  /** Each of these returns the function that ends the listening. */
  onPause: (f: () => void) =>
    device.inApp ? onAppEvent(app => app.addListener('pause', f)) : onVisibility('hidden', f),
  onResume: (f: () => void) =>
    device.inApp ? onAppEvent(app => app.addListener('resume', f)) : onVisibility('visible', f),
  /** Also tells the link that started the app; in a browser that is the page's own address. */
  onLaunchLink(f: (link: string) => void) {
    if (device.inApp) return onAppEvent(app => app.addListener('appUrlOpen', ({ url }) => f(url)))
    const { href, search, pathname, hash } = location
    if (search) {
      // It counts once, however often the page is loaded again.
      history.replaceState(history.state, '', pathname + hash)
      f(href)
    }
    return () => {}
  },

  async exitApp() {
    if (!device.inApp) return leavePage()
    const { App } = await import('@capacitor/app')
    await App.exitApp()
  },
}
