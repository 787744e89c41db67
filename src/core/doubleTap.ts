import { refAutoReset } from '@vueuse/core'

/**
 * True for a moment after a tap has changed what lies under the finger: the second half of a double tap
 * must not press it. Pages and dialogs that come and go set it by themselves.
 */
export const ignoresTaps = refAutoReset(false, 350)

/** Ignores further calls until the first has ended, however it ends. */
export function oneAtATime<Args extends unknown[]>(action: (...args: Args) => Promise<unknown>) {
  let busy = false
  return async (...args: Args) => {
    if (busy) return
    busy = true
    try {
      await action(...args)
    } finally {
      busy = false
    }
  }
}
