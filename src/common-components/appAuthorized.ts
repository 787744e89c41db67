const KEY = 'appAuthorized'
const NEVER_ASKED = { isCameraAuthorized: false, isPhotoAuthorized: false, isMicrophoneAuthorized: false }

type AppAuthorized = typeof NEVER_ASKED

function requestAppAuthorized(): AppAuthorized {
  try {
    return { ...NEVER_ASKED, ...JSON.parse(localStorage.getItem(KEY) ?? '') }
  } catch {
    return { ...NEVER_ASKED }
  }
}

/**
 * Tells whether the app has put this question to the pupil of this device before, whatever the answer was;
 * from now on it has.
 */
export function wasAskedFor(permission: keyof AppAuthorized) {
  const asked = requestAppAuthorized()
  localStorage.setItem(KEY, JSON.stringify({ ...asked, [permission]: true }))
  return asked[permission]
}
