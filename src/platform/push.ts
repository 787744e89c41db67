import { Capacitor, type PluginListenerHandle, registerPlugin } from '@capacitor/core'
import { endOf } from './nativeEvents'

export interface PushMessage {
  messageId: string
  openMessageType: 'message' | 'onlyopenapp' | 'homework'
  data?: {
    sessionId: number
    assessmentId: number
    assessmentIdString: string
    sessionUserTrackingId: number
    sessionUserTrackingIdString: string
    userId: number
    subjectId: number
  }
}

/** The push provider's software, which a deployment adds to its shell. Sequence numbers tell its answers apart. */
interface PushProvider {
  getRegistrationId(): Promise<{ registrationId: string }>
  setTags(request: { sequence: number; tags: string[] }): Promise<void>
  setAlias(request: { sequence: number; alias: string }): Promise<void>
  clearBadge(): Promise<void>
  addListener(event: 'opened', f: (message: PushMessage) => void): Promise<PluginListenerHandle>
}

const provider = Capacitor.isPluginAvailable('PushProvider')
  ? registerPlugin<PushProvider>('PushProvider')
  : undefined

/** Without a provider nothing is registered and nothing ever opened. */
export const push = {
  registrationId: async () => (await provider?.getRegistrationId())?.registrationId ?? '',
  setTags: async (sequence: number, tags: string[]) => provider?.setTags({ sequence, tags }),
  setAlias: async (sequence: number, alias: string) => provider?.setAlias({ sequence, alias }),
  /** Also sets the number on the app's icon to 0. */
  clearBadge: async () => provider?.clearBadge(),
  /** Also called for the message whose tap started the app. Returns the function that ends the listening. */
  onOpened: (f: (message: PushMessage) => void) =>
    provider ? endOf(provider.addListener('opened', f)) : () => {},
}
