/** What a transfer is given: when to end, and whom to tell that something has travelled. */
export interface Travel {
  signal: AbortSignal
  moved: () => void
}

/**
 * Ends a transfer once nothing has moved for `limit` milliseconds. On a slow line a large file may take its time, while
 * a line that is dead but there would hold it for ever.
 */
export async function untilStalled<T>(
  limit: number,
  transfer: (travel: Travel) => Promise<T>,
  caller?: AbortSignal,
) {
  const ending = new AbortController()
  const end = () => ending.abort()
  let timer = setTimeout(end, limit)
  function moved() {
    clearTimeout(timer)
    timer = setTimeout(end, limit)
  }
  caller?.addEventListener('abort', end)
  if (caller?.aborted) end()
  try {
    return await transfer({ signal: ending.signal, moved })
  } finally {
    clearTimeout(timer)
    caller?.removeEventListener('abort', end)
  }
}
