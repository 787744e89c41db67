import { Capacitor } from '@capacitor/core'

const agent = navigator.userAgent
const inApp = Capacitor.isNativePlatform()
// An iPad calls itself a Macintosh, but no Macintosh has a touch screen.
const isIPad = /iPad/i.test(agent) || (/Macintosh/.test(agent) && navigator.maxTouchPoints > 1)
const isIPhone = /iPhone|iPod/i.test(agent)

export const device = {
  platform: ({ android: 'Android', ios: 'iOS' }[Capacitor.getPlatform()] ?? 'web') as
    | 'Android'
    | 'iOS'
    | 'web',
  /** False in a plain browser. */
  inApp,
  isAndroid: /Android/i.test(agent),
  isIOS: isIPhone || isIPad,
  isIPad,
  inWeChatBrowser: !inApp && /MicroMessenger/i.test(agent),

  /** iOS tells height and width in pixels, every other platform the density bucket. */
  async screenSize(): Promise<{ densityBucket?: string; height?: string; width?: string }> {
    if (device.platform !== 'iOS') return { densityBucket: densityBucket() }
    // The screen's own sides don't turn with the device.
    const sides = [screen.width, screen.height].sort((a, b) => a - b)
    if (innerWidth > innerHeight) sides.reverse()
    const [width, height] = sides.map(side => String(Math.round(side * devicePixelRatio)))
    return { height, width }
  },

  /** Undefined when it is unknown. */
  async connectionType(): Promise<string | undefined> {
    if (!navigator.onLine) return 'none'
    const { connection } = navigator as { connection?: { type?: string; effectiveType?: string } }
    const type = connection?.type ?? (inApp ? await nativeConnectionType() : undefined)
    return type === 'cellular' ? (connection?.effectiveType?.replace('slow-', '') ?? type) : type
  },
}

async function nativeConnectionType() {
  const { Network } = await import('@capacitor/network')
  return (await Network.getStatus()).connectionType
}

const BUCKETS: [density: number, name: string][] = [
  [0.75, 'ldpi'],
  [1, 'mdpi'],
  [1.5, 'hdpi'],
  [2, 'xhdpi'],
  [3, 'xxhdpi'],
]

function densityBucket() {
  // A browser window is measured as if it were a telephone 360 points wide.
  const density = inApp ? devicePixelRatio : (Math.min(innerWidth, innerHeight) * devicePixelRatio) / 360
  return BUCKETS.find(([limit]) => density <= limit * 1.1)?.[1] ?? 'xxxhdpi'
}
