import { device } from './device'

export async function hideSplash() {
  if (!device.inApp) return
  const { SplashScreen } = await import('@capacitor/splash-screen')
  await SplashScreen.hide()
}
