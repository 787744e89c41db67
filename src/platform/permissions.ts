import { device } from './device'

/** A browser asks by itself when it opens the camera or the pictures, every web view when it opens the microphone. */
async function ask(what: 'camera' | 'photos', how: 'check' | 'request') {
  if (!device.inApp) return true
  const { Camera } = await import('@capacitor/camera')
  const status =
    how === 'check'
      ? await Camera.checkPermissions()
      : await Camera.requestPermissions({ permissions: [what] })
  return ['granted', 'limited'].includes(status[what])
}

export const permissions = {
  /** Each of these answers whether the pupil has allowed it. */
  cameraAuthorized: () => ask('camera', 'check'),
  requestCamera: () => ask('camera', 'request'),
  photosAuthorized: () => ask('photos', 'check'),
  requestPhotos: () => ask('photos', 'request'),

  /** Opens the system's own page about this app, where the pupil can allow things. A browser has none. */
  async openAppSettings() {
    const { AndroidSettings, IOSSettings, NativeSettings } = await import('capacitor-native-settings')
    await NativeSettings.open({
      optionAndroid: AndroidSettings.ApplicationDetails,
      optionIOS: IOSSettings.App,
    })
  },
}
