import { registerPlugin } from '@capacitor/core'
import { device } from './device'

/** Another app, as each system knows it. */
export interface OtherApp {
  androidPackage: string
  iosScheme: string
}

interface Launcher {
  canOpenUrl(request: { url: string }): Promise<{ value: boolean }>
  openUrl(request: { url: string }): Promise<{ completed: boolean }>
}

const launcher = registerPlugin<Launcher>('AppLauncher')

const addressOf = ({ androidPackage, iosScheme }: OtherApp) => ({
  url: device.platform === 'Android' ? androidPackage : `${iosScheme}://`,
})

export const appLauncher = {
  /** A browser can't look: there no app counts as installed. */
  isInstalled: async (app: OtherApp) => device.inApp && (await launcher.canOpenUrl(addressOf(app))).value,
  async start(app: OtherApp) {
    const { completed } = await launcher.openUrl(addressOf(app))
    if (!completed) throw new Error(`Not started: ${app.androidPackage}`)
  },
}
