import { keep, readRecord } from '@/core/storedRecord'

const KEY = 'appAuthorized'
const NEVER_ASKED = { isCameraAuthorized: false, isPhotoAuthorized: false, isMicrophoneAuthorized: false }

type AppAuthorized = typeof NEVER_ASKED

/**
 * Tells whether the app has put this question to the pupil of this device before, whatever the answer was;
 * from now on it has.
 */
export function wasAskedFor(permission: keyof AppAuthorized) {
  const asked = { ...NEVER_ASKED, ...readRecord<AppAuthorized>(KEY) }
  keep(KEY, JSON.stringify({ ...asked, [permission]: true }))
  return asked[permission]
}
