import type { Failure } from '@/core/http'
import { notices, tellOutage } from '@/core/notices'

/**
 * Makes a retry safe for what the server does only once, such as taking a code. When the answer is lost, `look` finds
 * out whether it was done; without a network the next try starts with that. The pupil hears of the outage only when
 * another try is needed.
 */
export function doneOnce<T>(act: () => Promise<T>, look: () => Promise<T | null>) {
  let isUnknown = false

  async function find() {
    const found = await look()
    isUnknown = false
    return found
  }

  return async () => {
    const before = isUnknown ? await find() : null
    if (before !== null) return before
    try {
      return await act()
    } catch (failure) {
      if ((failure as Failure).status !== -1) throw failure
      isUnknown = true
      const found = await find().catch(() => null)
      if (found !== null) return found
      if (!notices.offline) tellOutage()
      throw failure
    }
  }
}
