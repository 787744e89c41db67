import { type PluginListenerHandle, registerPlugin } from '@capacitor/core'
import type { PushMessage } from '@/core/broadcast'
import { device } from './device'
import { endOf } from './nativeEvents'

/** The push provider's software in the shell. Sequence numbers tell its answers apart. */
interface PushProvider {
  getRegistrationId(): Promise<{ registrationId: string }>
  setTags(request: { sequence: number; tags: string[] }): Promise<void>
  setAlias(request: { sequence: number; alias: string }): Promise<void>
  clearBadge(): Promise<void>
  addListener(event: 'opened', f: (message: PushMessage) => void): Promise<PluginListenerHandle>
}

const provider = registerPlugin<PushProvider>('PushProvider')

/** A browser gets no push messages: there nothing is registered and nothing ever opened. */
export const push = {
  async registrationId() {
    return device.inApp ? (await provider.getRegistrationId()).registrationId : ''
  },
  async setTags(sequence: number, tags: string[]) {
    if (device.inApp) await provider.setTags({ sequence, tags })
  },
  async setAlias(sequence: number, alias: string) {
    if (device.inApp) await provider.setAlias({ sequence, alias })
  },
  /** Also sets the number on the app's icon to 0. */
  async clearBadge() {
    if (device.inApp) await provider.clearBadge()
  },
  /** Also tells the message whose tap started the app. Returns the end of the listening. */
  onOpened: (f: (message: PushMessage) => void) =>
    device.inApp ? endOf(provider.addListener('opened', f)) : () => {},
}
