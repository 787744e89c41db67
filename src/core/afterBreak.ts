import { useEventListener } from '@vueuse/core'
import { watch } from 'vue'
import { lifecycle } from '@/platform/lifecycle'
import type { PageLife } from './page'

const MINUTE = 60_000
/** A phone keeps the app in the background for days: after such a break its pages may be stale. */
const BREAK = 10 * MINUTE
/** The clock of a phone may be fast: a new day counts once it has begun on the server, too. */
const FAST = 2 * MINUTE
/** A phone that wakes up has no network at first: a request would fail, and an alert would tell so. */
const WAKING = 1000

const dayOf = (time: Date) => new Date(time.getTime() - FAST).toDateString()

/**
 * Lets a page load its data again when the pupil comes back after a break, when another day has begun, or when the network
 * is back and `hasFailed` says that something is missing. It waits until the page is on top and there is a network.
 */
export function useAfterBreak(
  { after, every, isTop, untilGone }: PageLife,
  renew: (isNewDay: boolean) => void,
  hasFailed = () => false,
) {
  let seenAt = new Date()
  let isDue = false
  let isNewDay = false

  function look() {
    if (document.hidden) return
    const now = new Date()
    isNewDay ||= dayOf(now) !== dayOf(seenAt)
    isDue ||= isNewDay || now.getTime() - seenAt.getTime() > BREAK
    seenAt = now
    if (!isDue || !isTop.value || !navigator.onLine) return
    renew(isNewDay)
    isDue = false
    isNewDay = false
  }

  function reconnect() {
    isDue ||= hasFailed()
    look()
  }

  every(MINUTE, look)
  untilGone(lifecycle.onResume(() => after(WAKING, look)))
  useEventListener('online', () => after(WAKING, reconnect))
  watch(isTop, look)
}
