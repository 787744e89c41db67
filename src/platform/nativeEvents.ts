import type { AppPlugin } from '@capacitor/app'
import type { PluginListenerHandle } from '@capacitor/core'

/** A native service opens a subscription some time later; this ends it whenever that was. */
export function endOf(subscription: Promise<PluginListenerHandle>) {
  return () => void subscription.then(listener => listener.remove())
}

export function onAppEvent(subscribe: (app: AppPlugin) => Promise<PluginListenerHandle>) {
  return endOf(import('@capacitor/app').then(({ App }) => subscribe(App)))
}
