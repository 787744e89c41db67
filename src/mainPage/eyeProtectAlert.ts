import { isEyeProtectionStored, isModeOpen } from '@/core/eyeProtection'
import { notices, showAlert } from '@/core/notices'
import type { PageLife } from '@/core/page'

/** Seconds. */
const HALF_AN_HOUR = 1800
/** Milliseconds. After so long away from the app the eyes have rested. */
const REST = 600_000
const HEADLINE = '你已经在线学习超过30分钟啦～'

const isWanted = () => isEyeProtectionStored() && Boolean(localStorage.getItem('access_token'))

/** Reminds the pupil to rest, on whatever page. Home stays open as long as the pupil is signed in. */
export function showEyeProtectAlert({ every, on }: PageLife) {
  let seconds = 0
  let seenAt = 0
  isModeOpen.value = isEyeProtectionStored()
  on('showEyeProtectAlert', () => {
    seconds = 0
  })
  every(1000, () => {
    // Time counts only in the foreground, and not while the reminder is open.
    if (document.hidden || !isWanted() || notices.alerts.some(({ title }) => title === HEADLINE)) return
    const now = Date.now()
    seconds = now - seenAt > REST ? 1 : seconds + 1
    seenAt = now
    if (seconds <= HALF_AN_HOUR) return
    seconds = 0
    showAlert(HEADLINE, '注意劳逸结合哦，给眼睛放个假，眺望一下远方或看看绿色植物吧～', {
      picture: 'images/mainPage/app/eyeRest.png',
      button: '知道了',
    })
  })
}
