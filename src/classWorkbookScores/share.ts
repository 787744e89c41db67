import type { ClassCourse } from '@/common-components/homework/classWorkbookScoresService'
import { rootConfig } from '@/core/config'
import { showAlert } from '@/core/notices'
import { dropData, report } from '@/core/usage'
import { qq, type SharedPage, weChat } from '@/platform/share'

/** Where a link can be sent, and how the usage report calls it. */
export const TARGETS = {
  weChatFriend: { name: '微信好友', picture: 'wechat', action: 'SHARE_TO_WECHAT' },
  friendCircle: { name: '朋友圈', picture: 'weChat_friends', action: 'SHARE_TO_WECHAT_MOMENTS' },
  QQ: { name: 'QQ', picture: 'QQ', action: 'SHARE_TO_QQ' },
}
export type Target = keyof typeof TARGETS

/** The class's scores on a web page that needs no sign-in. */
function sharedPage({ courseId, sessionId }: ClassCourse): SharedPage {
  const { qdPath } = rootConfig.zarpConfig
  return {
    title: '班级成绩',
    description: '邀请同学们一起来参加Tolvane网活动',
    image: `${qdPath}/static_res/pages/StaticPages/StaticImages/${rootConfig.shareIcon}`,
    url: `${qdPath}/static_res/pages/StudentShare/www/#/studentShare/${courseId}/${sessionId}`,
  }
}

async function shareToWeChat(page: SharedPage, scene: 'chat' | 'moments') {
  if (await weChat.isInstalled()) await weChat.shareWebPage(page, scene)
  else showAlert('', '请安装微信')
}

async function shareToQQ(page: SharedPage) {
  if (!(await qq.isInstalled())) return showAlert('', '请安装QQ')
  await qq.shareNews(page).catch(() => showAlert('提示', '分享失败'))
}

export function share(target: Target, course: ClassCourse) {
  const page = sharedPage(course)
  const shared =
    target === 'QQ' ? shareToQQ(page) : shareToWeChat(page, target === 'weChatFriend' ? 'chat' : 'moments')
  shared.catch(error => console.debug('Nothing was shared', error))
  report({
    ...dropData,
    action: TARGETS[target].action,
    netType: 'MOTHERS_DAY_PRACTICE_SCOREINFO',
    actionTime: Date.now(),
  })
}
