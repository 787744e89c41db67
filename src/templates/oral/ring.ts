import { reactive } from 'vue'
import { usePage } from '@/core/page'

const TICK = 250

/** A countdown, seen as a ring that fills. */
export function useRing() {
  const { every } = usePage()
  let end = () => {}

  const ring = reactive({
    /** How much is over, from 0 to 1; 0 while it stands still. */
    part: 0,

    /** Calls `over` once the time is over, never at once. */
    run(seconds: number, over: () => void) {
      ring.stop()
      const start = performance.now()
      end = every(Math.min(TICK, seconds * 1000), () => {
        const spent = (performance.now() - start) / 1000
        ring.part = Math.min(1, spent / seconds)
        if (spent < seconds) return
        ring.stop()
        over()
      })
    },

    stop() {
      end()
      ring.part = 0
    },
  })
  return ring
}
