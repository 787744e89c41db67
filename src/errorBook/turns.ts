import { afterFrame } from '@/core/util'

let last = Promise.resolve()

/** One frame for each who asks, in order: long texts that are drawn at once would halt a scrolling thumb. */
export function nextTurn() {
  last = last.then(afterFrame)
  return last
}
