import type { PageNotices } from '@/common-components/dialogs/pageNotices'
import { backToLogin } from '@/core/pupil'

/** What ends a registration that has got beyond the phone number. */
export const leaveQuestion = (notices: PageNotices) =>
  notices.ask('返回后注册将中断，回到登录界面，请确认是否返回', [
    { label: '否' },
    { label: '是', press: backToLogin },
  ])
