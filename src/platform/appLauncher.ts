import { AppLauncher } from '@capacitor/app-launcher'
import { device } from './device'

/** Another app, as each system knows it. */
export interface OtherApp {
  androidPackage: string
  iosScheme: string
}

function addressOf({ androidPackage, iosScheme }: OtherApp) {
  if (device.platform === 'Android') return androidPackage
  return iosScheme && `${iosScheme}://`
}

export const appLauncher = {
  /** A browser can't look: there no app counts as installed. */
  async isInstalled(app: OtherApp) {
    const url = addressOf(app)
    return device.inApp && url !== '' && (await AppLauncher.canOpenUrl({ url })).value
  },
  async start(app: OtherApp) {
    const { completed } = await AppLauncher.openUrl({ url: addressOf(app) })
    if (!completed) throw new Error(`Not started: ${app.androidPackage}`)
  },
}
