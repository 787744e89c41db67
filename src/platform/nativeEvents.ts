import type { PluginListenerHandle } from '@capacitor/core'

/** For our own plugins: every one of them has listeners, none needs to declare them. */
export function onNativeEvent<Detail>(plugin: object, name: string, f: (detail: Detail) => void) {
  const { addListener } = plugin as {
    addListener(name: string, f: (detail: Detail) => void): Promise<PluginListenerHandle>
  }
  const handle = addListener(name, f)
  return () => void handle.then(listener => listener.remove())
}
