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
  /** Also tells the link that started the app. A browser has no such links. */
  onLaunchLink: (f: (link: string) => void) =>
    device.inApp ? onAppEvent(app => app.addListener('appUrlOpen', ({ url }) => f(url))) : () => {},

  async exitApp() {
    if (!device.inApp) return leavePage()
    const { App } = await import('@capacitor/app')
    await App.exitApp()
  },
}
