import { usePagedList } from './pagedList'

interface Answer<Row> {
  rows: Row[]
  hasNext: boolean
}

/**
 * The next rows after the known ones. For each row that has left the server's list the others move up, so the next page
 * follows from the number of `remaining` rows. Pages are loaded until there are at least so many new rows.
 */
export async function rowsBehind<Row>(
  known: Row[],
  remaining: number,
  idOf: (row: Row) => unknown,
  load: (page: number, pageSize: number) => Promise<Answer<Row>>,
  pageSize: number,
  least = 0,
): Promise<Answer<Row>> {
  const ids = new Set(known.map(idOf))
  const fresh = new Map<unknown, Row>()
  for (let page = Math.floor(remaining / pageSize) + 1; ; page++) {
    const { rows, hasNext } = await load(page, pageSize)
    for (const row of rows) if (!ids.has(idOf(row))) fresh.set(idOf(row), row)
    if (fresh.size >= Math.max(1, least) || !hasNext) return { rows: [...fresh.values()], hasNext }
  }
}

/** A paged list whose rows the pupil can remove. Loading and removing wait for each other. */
export function useShrinkingList<Row>(
  load: (page: number, pageSize: number) => Promise<Answer<Row>>,
  idOf: (row: Row) => unknown,
  pageSize: number,
) {
  let hasNext = true
  let last: Promise<unknown> = Promise.resolve()

  function inTurn<T>(work: () => Promise<T>) {
    const mine = last.then(work)
    last = mine.catch(() => {})
    return mine
  }

  async function ask(page: number, least: number): Promise<Row[]> {
    const known = page === 1 ? [] : list.rows
    const answer = await rowsBehind(known, known.length, idOf, load, pageSize, least)
    hasNext = answer.hasNext
    return answer.rows
  }

  const list = usePagedList<Row>(
    (page, _, least) => inTurn(() => ask(page, least)),
    pageSize,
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
