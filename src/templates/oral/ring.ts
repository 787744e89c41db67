import { reactive } from 'vue'
import { usePage } from '@/core/page'

const TICK = 250

/** A countdown, seen as a ring that fills. */
export function useRing() {
  const { every } = usePage()
  let end = () => {}
  let over: (() => void) | undefined

  const ring = reactive({
    /** How much is over, from 0 to 1. */
    part: 0,

    /** Resolves once the time is over or was cut short. After `stop` it never does. */
    run(seconds: number) {
      ring.stop()
      const start = performance.now()
      return new Promise<void>(resolve => {
        over = resolve
        if (seconds <= 0) return ring.finish()
        end = every(TICK, () => {
          ring.part = Math.min(1, (performance.now() - start) / seconds / 1000)
          if (ring.part === 1) ring.finish()
        })
      })
    },

    finish() {
      const done = over
      ring.stop()
      done?.()
    },

    stop() {
      end()
      over = undefined
      ring.part = 0
    },
  })
  return ring
}

export type Ring = ReturnType<typeof useRing>
