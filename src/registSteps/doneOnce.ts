import type { Failure } from '@/core/http'
import { notices, tellOutage } from '@/core/notices'

/**
 * For what the server does only once, and would refuse a second time. When its answer gets lost, `look` finds out
 * whether it was done; without a network the next try begins with that. Only who has to try again hears of the outage.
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
