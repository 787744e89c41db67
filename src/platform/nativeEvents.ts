import type { AppPlugin } from '@capacitor/app'
import type { PluginListenerHandle } from '@capacitor/core'

/** Plug-ins add their listeners asynchronously. The returned function removes one, even if it is not there yet. */
export function endOf(subscription: Promise<PluginListenerHandle>) {
  return () => void subscription.then(listener => listener.remove())
}

export function onAppEvent(subscribe: (app: AppPlugin) => Promise<PluginListenerHandle>) {
  return endOf(import('@capacitor/app').then(({ App }) => subscribe(App)))
}
