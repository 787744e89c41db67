import { AppLauncher } from '@capacitor/app-launcher'
import { device } from './device'

/** Another app, as each system knows it. */
interface OtherApp {
  androidPackage: string
  iosScheme: string
}

/** Resolves to whether the other app has opened; a browser can't open any. */
export async function openApp({ androidPackage, iosScheme }: OtherApp) {
  const url = device.platform === 'Android' ? androidPackage : iosScheme && `${iosScheme}://`
  return device.inApp && url !== '' && (await AppLauncher.openUrl({ url })).completed
}
