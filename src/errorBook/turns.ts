import { afterFrame } from '@/core/util'

let last = Promise.resolve()

/** Gives each caller a frame of its own, in order: long texts that are drawn at once would block scrolling. */
export function nextTurn() {
  last = last.then(afterFrame)
  return last
}
