import { usePagedList } from './pagedList'

interface Answer<Row> {
  rows: Row[]
  hasNext: boolean
}

/**
 * The next rows after the known ones. For each row that has left the server's list the others move up, so the next page
 * follows from the number of `remaining` rows. Pages are loaded until one has new rows.
 */
export async function rowsBehind<Row>(
  known: Row[],
  remaining: number,
  idOf: (row: Row) => unknown,
  load: (page: number, pageSize: number) => Promise<Answer<Row>>,
  pageSize: number,
): Promise<Answer<Row>> {
  const ids = new Set(known.map(idOf))
  for (let page = Math.floor(remaining / pageSize) + 1; ; page++) {
    const { rows, hasNext } = await load(page, pageSize)
    const fresh = rows.filter(row => !ids.has(idOf(row)))
    if (fresh.length || !hasNext) return { rows: fresh, hasNext }
  }
}

/** A paged list whose rows the pupil can remove. Loading and removing wait for each other. */
export function useShrinkingList<Row>(
  load: (page: number, pageSize: number) => Promise<Answer<Row>>,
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
    const known = wanted === 1 ? [] : list.rows
    const answer = await rowsBehind(known, known.length, idOf, load, pageSize)
    hasNext = answer.hasNext
    return answer.rows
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
