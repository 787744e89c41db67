import { registerPlugin } from '@capacitor/core'
import { device } from './device'

export interface SharedPage {
  title: string
  description: string
  /** Address of the small picture beside the text. */
  image: string
  url: string
}

interface Installed {
  isInstalled(): Promise<{ installed: boolean }>
}

interface WeChat extends Installed {
  shareWebPage(message: Record<string, string>): Promise<void>
}

interface QQ extends Installed {
  shareNews(message: Record<string, string>): Promise<void>
}

const weChatPlugin = registerPlugin<WeChat>('WeChat')
const qqPlugin = registerPlugin<QQ>('QQ')

/** WeChat wants these with every message; nothing reads them. */
const FIXED_FIELDS = {
  mediaTagName: 'TEST-TAG-001',
  messageExt: '这是第三方带的测试字段',
  messageAction: '<action>dotalist</action>',
}

/** A browser reaches neither client: there none is installed. */
const isInstalled = async (client: Installed) => device.inApp && (await client.isInstalled()).installed

export const weChat = {
  isInstalled: () => isInstalled(weChatPlugin),
  shareWebPage: ({ title, description, image, url }: SharedPage, scene: 'chat' | 'moments') =>
    weChatPlugin.shareWebPage({ title, description, thumb: image, webpageUrl: url, ...FIXED_FIELDS, scene }),
}

export const qq = {
  isInstalled: () => isInstalled(qqPlugin),
  shareNews: (page: SharedPage, scene: 'QQ' | 'QQZone' = 'QQ') =>
    qqPlugin.shareNews({ ...page, client: 'QQ', scene }),
}
