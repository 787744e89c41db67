import { urlOf } from '@/core/config'
import { showAlert } from '@/core/notices'
import { dropData, report } from '@/core/usage'
import { canShare, type SharedPage, sharePage } from '@/platform/share'

/** Where a link can be sent. */
export const TARGETS = {
  weChatFriend: { name: '微信好友', picture: 'wechat', app: '微信' },
  friendCircle: { name: '朋友圈', picture: 'weChat_friends', app: '微信' },
  QQ: { name: 'QQ', picture: 'QQ', app: 'QQ' },
  QQZone: { name: 'QQ空间', picture: 'QQZone', app: 'QQ' },
} as const
export type Target = keyof typeof TARGETS

/** A page on the web that needs no sign-in. */
export const sharedPage = (title: string, description: string, path: string): SharedPage => ({
  title,
  description,
  url: urlOf('qdPath', `/static_res/pages/StudentShare/www/#/${path}`),
})

/** Without the app for it, the pupil is told so. */
export async function shareTo(
  target: Target,
  page: SharedPage,
  tellMissing = (app: string) => showAlert('提示', `尚未安装${app}客户端`),
) {
  if (await canShare()) await sharePage(page)
  else tellMissing(TARGETS[target].app)
}

/** How the usage report calls the targets of a page whose shares it counts. */
const ACTIONS = {
  weChatFriend: 'SHARE_TO_WECHAT',
  friendCircle: 'SHARE_TO_WECHAT_MOMENTS',
  QQ: 'SHARE_TO_QQ',
}
export type CountedTarget = keyof typeof ACTIONS
export const COUNTED_TARGETS = Object.keys(ACTIONS) as CountedTarget[]

/** Reports the tap, even when nothing is shared in the end. `netType` says which page it was. */
export function shareAndCount(target: CountedTarget, page: SharedPage, netType: string) {
  shareTo(target, page, app => showAlert('', `请安装${app}`, { button: '确认' })).catch(error => {
    console.debug('Nothing was shared', error)
    if (target === 'QQ') showAlert('提示', '分享失败')
  })
  report({ ...dropData, action: ACTIONS[target], netType, actionTime: Date.now() })
}
