import { registerPlugin } from '@capacitor/core'
import { device } from './device'

interface AppSettings {
  requestMicrophone(): Promise<{ granted: boolean }>
  /** Opens the system's own page about this app, where the pupil can allow things. */
  open(): Promise<void>
}

const settings = registerPlugin<AppSettings>('AppSettings')

/** A browser asks by itself when it opens the camera, the pictures or the microphone. */
async function ask(what: 'camera' | 'photos', how: 'check' | 'request') {
  if (!device.inApp) return true
  const { Camera } = await import('@capacitor/camera')
  const status =
    how === 'check'
      ? await Camera.checkPermissions()
      : await Camera.requestPermissions({ permissions: [what] })
  return ['granted', 'limited'].includes(status[what])
}

/** Each answers whether the pupil has allowed it. */
export const permissions = {
  cameraAuthorized: () => ask('camera', 'check'),
  requestCamera: () => ask('camera', 'request'),
  photosAuthorized: () => ask('photos', 'check'),
  requestPhotos: () => ask('photos', 'request'),
  requestMicrophone: async () => !device.inApp || (await settings.requestMicrophone()).granted,
  /** Rejects where there is no such page, as in a browser. */
  openAppSettings: () => settings.open(),
}
