import { refAutoReset } from '@vueuse/core'

/**
 * True for a moment after a tap has changed what lies under the finger: the second half of a double tap
 * must not press it. Pages and dialogs that come and go set it by themselves.
 */
export const ignoresTaps = refAutoReset(false, 350)

/** Ignores further calls until the first has settled: they resolve to undefined. */
export function oneAtATime<Args extends unknown[], Result>(action: (...args: Args) => Promise<Result>) {
  let busy = false
  return async (...args: Args) => {
    if (busy) return undefined
    busy = true
    try {
      return await action(...args)
    } finally {
      busy = false
    }
  }
}
