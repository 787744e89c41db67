import { listen } from '@/core/broadcast'
import { type Failure, NO_ANSWER, type RequestOptions } from '@/core/http'
import { afterFrame } from '@/core/util'
import { lifecycle } from '@/platform/lifecycle'

interface Caller<Wish> {
  wish?: Wish
  resolve: () => void
  reject: (failure: unknown) => void
}

/** The answer records of which the server lacks something, and how to send their answers once more. */
const open = new Map<string, { save(): Promise<void>; hurry(): Promise<void> }>()

/** It won't take them, however often they are sent. */
const REFUSALS = [400, 403, 404, 409]

const hurryAll = () => [...open.values()].map(chain => chain.hurry())

let isAway = false
lifecycle.onPause(() => {
  isAway = true
  Promise.allSettled(hurryAll())
})
lifecycle.onResume(() => {
  isAway = false
})

// Whoever has left without them need not come back.
window.addEventListener('online', () => {
  for (const { save } of open.values()) save().catch(() => {})
})

/** Fails only when there is something to wait for. */
const hurryForGood = () =>
  Promise.all(
    hurryAll().map(save =>
      save.catch(failure => {
        // What belongs to another pupil stays here, and a refusal stays one.
        if (failure !== NO_ANSWER && !REFUSALS.includes((failure as Failure).status)) throw failure
      }),
    ),
  )
// An open test first says what it has to save.
listen('signingOut', lastWork => lastWork.push(Promise.resolve().then(hurryForGood)))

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
  /** For whom the newest request stands. */
  let underWay: Caller<Wish>[] | undefined
  /** That request and those that it has overtaken. */
  const requests = new Set<Promise<unknown>>()
  let last: Promise<unknown> = Promise.resolve()

  async function next(isUrgent: boolean) {
    if (underWay || !waiting.length) return
    const callers = waiting
    waiting = []
    underWay = callers

    let failure: unknown
    try {
      if (!isUrgent) {
        // A pupil who moves on sees the next question first.
        if (!isAway) await afterFrame()
        if (requests.size) await Promise.allSettled(requests)
      }
      if (underWay !== callers) return
      const wishes = callers.flatMap(({ wish }) => wish ?? [])
      const request = send(wishes, { keepalive: isAway })
      requests.add(request)
      await request.finally(() => requests.delete(request))
    } catch (error) {
      failure = error
    }
    // The callers have gone along with a newer one.
    if (underWay !== callers) return
    underWay = undefined
    const isOver = !failure || REFUSALS.includes((failure as Failure).status)
    if (isOver && !waiting.length) open.delete(record)
    for (const { resolve, reject } of callers) failure ? reject(failure) : resolve()
    next(false)
  }

  function save(wish?: Wish, isUrgent = false) {
    const outcome = new Promise<void>((resolve, reject) => waiting.push({ wish, resolve, reject }))
    last = outcome.catch(() => {})
    open.set(record, { save, hurry })
    next(isUrgent)
    return outcome
  }

  /** The app or the session may end the next moment: the newest answers overtake what is under way. */
  function hurry() {
    const overtakes = requests.size > 0
    waiting.unshift(...(underWay ?? []))
    underWay = undefined
    const outcome = save(undefined, true)
    // The older ones may still arrive after them, for nobody can call back what has been sent.
    return overtakes ? save() : outcome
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
    await open.get(record)?.save()
  } catch (failure) {
    if (open.has(record)) throw failure
  }
}
