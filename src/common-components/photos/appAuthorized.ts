import { keep, readRecord } from '@/core/storedRecord'

const KEY = 'appAuthorized'
const NEVER_ASKED = { isCameraAuthorized: false, isPhotoAuthorized: false, isMicrophoneAuthorized: false }

type AppAuthorized = typeof NEVER_ASKED

/**
 * Whether the app has asked for this permission on this device before, whatever the answer was. The call marks it as
 * asked.
 */
export function wasAskedFor(permission: keyof AppAuthorized) {
  const asked = { ...NEVER_ASKED, ...readRecord<AppAuthorized>(KEY) }
  keep(KEY, JSON.stringify({ ...asked, [permission]: true }))
  return asked[permission]
}
