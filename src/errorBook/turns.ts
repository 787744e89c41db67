let last: Promise<unknown> = Promise.resolve()

/** One frame for each who asks, in order: long texts that are drawn at once would halt a scrolling thumb. */
export function nextTurn() {
  last = last.then(() => new Promise(requestAnimationFrame))
  return last
}
