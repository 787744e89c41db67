import type { AppPlugin } from '@capacitor/app'
import type { PluginListenerHandle } from '@capacitor/core'

/** Listens to the native shell; the returned function ends it, also while the plugin still loads. */
export function onAppEvent(subscribe: (app: AppPlugin) => Promise<PluginListenerHandle>) {
  const handle = import('@capacitor/app').then(({ App }) => subscribe(App))
  return () => void handle.then(listener => listener.remove())
}
