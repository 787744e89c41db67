import { usePagedList } from './pagedList'

/**
 * A paged list from which the pupil takes rows away. A row that leaves moves up all that follow: the next page goes
 * by the rows that are still there, and none is read while a row is leaving.
 */
export function useShrinkingList<Row>(
  load: (page: number, pageSize: number) => Promise<{ rows: Row[]; hasNext: boolean }>,
  idOf: (row: Row) => unknown,
  leastSize: number,
) {
  let hasNext = true
  let pageSize = leastSize
  let last: Promise<unknown> = Promise.resolve()

  function inTurn<T>(work: () => Promise<T>) {
    const mine = last.then(work)
    last = mine.catch(() => {})
    return mine
  }

  async function ask(wanted: number): Promise<Row[]> {
    // A list that is renewed comes back as long as it was.
    if (wanted === 1) pageSize = Math.max(leastSize, list.rows.length)
    const known = new Set(wanted === 1 ? [] : list.rows.map(idOf))
    for (let page = Math.floor(known.size / pageSize) + 1; ; page++) {
      const answer = await load(page, pageSize)
      hasNext = answer.hasNext
      const fresh = answer.rows.filter(row => !known.has(idOf(row)))
      if (fresh.length || !hasNext) return fresh
    }
  }

  const list = usePagedList<Row>(
    wanted => inTurn(() => ask(wanted)),
    leastSize,
    () => hasNext,
  )

  return {
    list,

    /** `release` tells whether the server lets the row go. */
    async remove(row: Row, release: () => Promise<boolean>) {
      await inTurn(async () => {
        if (await release()) list.rows = list.rows.filter(each => idOf(each) !== idOf(row))
      })
      if (!list.rows.length) await list.refresh()
    },
  }
}
