/** One page of a server's list. When it tells neither `total` nor `hasNext`, a full page means that there is more. */
export type ListPage<Row> = Row[] | { rows: Row[]; total?: number; hasNext?: boolean }

interface Source<Row> {
  load: (page: number) => Promise<ListPage<Row>>
  pageSize: number
  idOf: (row: Row) => unknown
  /** Whether known rows may have left the server's list. Then the others have moved up, some to pages that were read. */
  mayHaveMoved: () => boolean
}

/** The rows behind the known ones, read from page `first` on, at `least` so many if there are. */
export async function rowsBehind<Row>(
  { load, pageSize, idOf, mayHaveMoved }: Source<Row>,
  known: Row[],
  first: number,
  least = 1,
) {
  const ids = new Set(known.map(idOf))
  const rows: Row[] = []

  async function read(number: number) {
    const answer = await load(number)
    const page = Array.isArray(answer) ? { rows: answer } : answer
    const fresh = page.rows.filter(row => !ids.has(idOf(row)))
    for (const row of fresh) ids.add(idOf(row))
    return { ...page, fresh }
  }

  let page = first
  let hasNext = true
  while (hasNext && rows.length < Math.max(1, least)) {
    const { rows: all, total, hasNext: isMore = all.length === pageSize, fresh } = await read(page)
    rows.push(...fresh)
    hasNext = total ? all.length > 0 && page * pageSize < total : isMore
    // Some servers send their last page again and again.
    if (!fresh.length && page > first) hasNext = false
    page++
  }

  // Backwards, since a row that moves up meanwhile is then met twice, and not missed.
  for (let above = first - 1; above > 0 && mayHaveMoved(); above--) {
    const { rows: all, fresh } = await read(above)
    rows.unshift(...fresh)
    if (fresh.length < all.length) break
  }
  return { rows, hasNext, next: page }
}
