import { useEventListener } from '@vueuse/core'
import { watch } from 'vue'
import { lifecycle } from '@/platform/lifecycle'
import type { PageLife } from './page'

const MINUTE = 60_000
/** A phone keeps the app for days: after such a time what a page shows may be out of date. */
const BREAK = 10 * MINUTE
/** A phone that wakes up looks for its network first; a request that fails meanwhile would bring a notice. */
const WAKING = 1000

/**
 * Renews a page when the pupil comes back after a break, or when another day has begun. It waits until the page is in
 * sight and there is a network.
 */
export function useAfterBreak(
  { after, every, isTop, untilGone }: PageLife,
  renew: (isNewDay: boolean) => void,
) {
  let seenAt = new Date()
  let isDue = false
  let isNewDay = false

  function look() {
    if (document.hidden) return
    const now = new Date()
    isNewDay ||= now.toDateString() !== seenAt.toDateString()
    isDue ||= isNewDay || now.getTime() - seenAt.getTime() > BREAK
    seenAt = now
    if (!isDue || !isTop.value || !navigator.onLine) return
    renew(isNewDay)
    isDue = false
    isNewDay = false
  }

  every(MINUTE, look)
  untilGone(lifecycle.onResume(() => after(WAKING, look)))
  useEventListener('online', () => after(WAKING, look))
  watch(isTop, look)
}
