/** What a transfer is given: the signal to end, and a function to call on progress. */
export interface Travel {
  signal: AbortSignal
  moved: () => void
}

/**
 * Aborts a transfer after `limit` milliseconds without progress. A plain timeout would stop large files on a slow
 * network, and without any a dead connection would never end.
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
