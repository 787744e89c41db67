import { ask } from '@/common-components/dialogs/asking'
import { backToLogin } from '@/core/pupil'

/** Asks before a registration is cancelled that has got beyond the phone number. */
export async function askToLeave() {
  const leaves = await ask({
    text: '返回后注册将中断，回到登录界面，请确认是否返回',
    no: '否',
    yes: '是',
  })
  if (leaves) backToLogin()
}
