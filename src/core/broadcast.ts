/** All notices that travel across pages: name → what they carry. */
export interface Broadcasts {
  /** The update dialog has ended; the login page goes on. */
  ignoreVersion: true
  /** The login page asks home to restart its eye-protection reminder. */
  showEyeProtectAlert: undefined
  /** A link opened the running app. */
  urlSchemeData: string
  /** The pupil tapped a push notification. */
  jPushNotificationOpenDetailEvent: PushMessage
}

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

type Name = keyof Broadcasts
type Listener<N extends Name> = (data: Broadcasts[N]) => void

const listeners = new Map<Name, Set<(data: never) => void>>()

/** Returns the function that ends the listening. Pages use `usePage().on`, which ends with them. */
export function listen<N extends Name>(name: N, listener: Listener<N>) {
  const all = listeners.get(name) ?? new Set()
  listeners.set(name, all.add(listener))
  return () => void all.delete(listener)
}

export function broadcast<N extends Name>(
  name: N,
  ...[data]: undefined extends Broadcasts[N] ? [data?: Broadcasts[N]] : [data: Broadcasts[N]]
) {
  for (const listener of [...(listeners.get(name) ?? [])]) (listener as Listener<N>)(data as Broadcasts[N])
}
