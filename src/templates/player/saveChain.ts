import type { SubmitData } from './records'

interface Waiting {
  payload: SubmitData
  replaceable: boolean
  callers: { resolve: () => void; reject: (failure: unknown) => void }[]
}

/**
 * Sends one payload after the other, so that an older one never overwrites a newer. A replaceable one that
 * still waits gives way to the next, and its caller hears of that one's outcome.
 */
export function saveChain(send: (payload: SubmitData, replaceable: boolean) => Promise<unknown>) {
  const waiting: Waiting[] = []
  const idle: (() => void)[] = []
  let busy = false

  async function next() {
    if (busy) return
    const save = waiting.shift()
    if (!save) {
      for (const done of idle.splice(0)) done()
      return
    }
    busy = true
    try {
      await send(save.payload, save.replaceable)
      for (const { resolve } of save.callers) resolve()
    } catch (failure) {
      for (const { reject } of save.callers) reject(failure)
    }
    busy = false
    next()
  }

  return {
    add(payload: SubmitData, replaceable: boolean) {
      return new Promise<void>((resolve, reject) => {
        const older = waiting.at(-1)?.replaceable ? waiting.pop() : undefined
        waiting.push({ payload, replaceable, callers: [...(older?.callers ?? []), { resolve, reject }] })
        next()
      })
    },

    /** Resolves once nothing is under way. */
    settled: () => new Promise<void>(resolve => (busy ? idle.push(resolve) : resolve())),
  }
}
