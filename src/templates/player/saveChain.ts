import { listen } from '@/core/broadcast'
import type { Failure, RequestOptions } from '@/core/http'
import { afterFrame } from '@/core/util'
import { lifecycle } from '@/platform/lifecycle'

interface Caller<Wish> {
  wish?: Wish
  resolve: () => void
  reject: (failure: unknown) => void
}

/** The answer records of which the server lacks something: how to send their answers once more. */
const open = new Map<string, () => Promise<void>>()

/** It won't take them, however often they are sent. */
const REFUSALS = [400, 403, 404, 409]

const saveAll = () => [...open.values()].map(save => save().catch(() => {}))

let isAway = false
lifecycle.onPause(() => {
  isAway = true
  saveAll()
})
lifecycle.onResume(() => {
  isAway = false
})
listen('signingOut', lastWork => lastWork.push(...saveAll()))

/**
 * Saves the answers of one record, one request after the other, so that an older one never overwrites a newer.
 * `send` always sends the answers as they are: whoever waits goes along with the next request, and `wishes`
 * tells what the callers want beside it. The chain outlives its page.
 */
export function saveChain<Wish>(
  record: string,
  send: (wishes: Wish[], options: RequestOptions) => Promise<unknown>,
) {
  let waiting: Caller<Wish>[] = []
  let underWay: { callers: Caller<Wish>[]; request: AbortController } | undefined
  let last: Promise<unknown> = Promise.resolve()

  async function next() {
    if (underWay || !waiting.length) return
    const callers = waiting
    const request = new AbortController()
    const { signal } = request
    waiting = []
    underWay = { callers, request }

    let failure: unknown
    try {
      // A pupil who moves on sees the next question first.
      if (!isAway) await afterFrame()
      const wishes = callers.flatMap(({ wish }) => wish ?? [])
      if (!signal.aborted) await send(wishes, { signal, keepalive: isAway })
    } catch (error) {
      failure = error
    }
    // The callers have gone along with the next one.
    if (signal.aborted) return
    underWay = undefined
    const isOver = !failure || REFUSALS.includes((failure as Failure).status)
    if (isOver && !waiting.length) open.delete(record)
    for (const { resolve, reject } of callers) failure ? reject(failure) : resolve()
    next()
  }

  /** The app may end the next moment: what is under way is broken off, the newest answers go at once. */
  function breakOff() {
    if (!underWay) return
    waiting.unshift(...underWay.callers)
    underWay.request.abort()
    underWay = undefined
  }

  function save(wish?: Wish) {
    const outcome = new Promise<void>((resolve, reject) => waiting.push({ wish, resolve, reject }))
    last = outcome.catch(() => {})
    open.set(record, save)
    if (isAway) breakOff()
    next()
    return outcome
  }

  return {
    save,
    /** Resolves once nothing is under way. */
    settled: () => last,
  }
}

/** Before a test opens: the server gets what it lacks of its answers, or the old ones would be shown. */
export async function finishSaves(record: string) {
  try {
    await open.get(record)?.()
  } catch (failure) {
    if (open.has(record)) throw failure
  }
}
