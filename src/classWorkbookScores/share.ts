import type { ClassCourse } from '@/common-components/homework/classWorkbookScoresService'
import { sharedPage, shareTo } from '@/common-components/sharing'
import { showAlert } from '@/core/notices'
import { dropData, report } from '@/core/usage'

/** Where the class's scores can be sent, and how the usage report calls it. */
export const ACTIONS = {
  weChatFriend: 'SHARE_TO_WECHAT',
  friendCircle: 'SHARE_TO_WECHAT_MOMENTS',
  QQ: 'SHARE_TO_QQ',
}
export type Target = keyof typeof ACTIONS

export function share(target: Target, { courseId, sessionId }: ClassCourse) {
  const page = sharedPage(
    '班级成绩',
    '邀请同学们一起来参加Tolvane网活动',
    `studentShare/${courseId}/${sessionId}`,
  )
  shareTo(target, page, app => showAlert('', `请安装${app}`)).catch(error => {
    console.debug('Nothing was shared', error)
    if (target === 'QQ') showAlert('提示', '分享失败')
  })
  report({
    ...dropData,
    action: ACTIONS[target],
    netType: 'MOTHERS_DAY_PRACTICE_SCOREINFO',
    actionTime: Date.now(),
  })
}
