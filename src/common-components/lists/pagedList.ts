import { shallowReactive } from 'vue'
import { useAfterBreak } from '@/core/afterBreak'
import { writes } from '@/core/http'
import { usePage } from '@/core/page'
import { afterFrame } from '@/core/util'
import { type ListPage, rowsBehind } from './rowsBehind'

/** Rows in each frame: with more the scrolling stutters on a cheap phone. */
const AT_ONCE = 3

/**
 * A list that is loaded page by page. `load` asks for one page with the current filter; when the filter changes, call
 * `refresh`. Stale answers are dropped, so that pages of two filters never mix. After a break the list renews itself.
 *
 * Rows may leave the server's list while it is open: the pupil finishes a homework, or takes a heart away. Thanks to `idOf`
 * none of the others is skipped then, and none comes twice. Only rows that always stay may do without it: `null`.
 */
export function usePagedList<Row>(
  load: (page: number, pageSize: number) => Promise<ListPage<Row>>,
  idOf: ((row: Row) => unknown) | null,
  pageSize = 20,
) {
  const page = usePage()
  const newest = page.latest()
  /** The number of `writes` before the last page was read. */
  let writesBefore = 0
  const source = {
    load: (number: number) => load(number, pageSize),
    pageSize,
    idOf: idOf ?? (row => row),
    mayHaveMoved: () => idOf !== null && writes !== writesBefore,
  }

  const list = shallowReactive({
    rows: [] as Row[],
    /** The page that is loaded next, or that failed. */
    page: 1,
    busy: false,
    /** There is no more. */
    finished: false,
    failed: false,

    ask: () => take(),

    async nextPage() {
      if (!list.busy && !list.finished) await list.ask()
    },

    /** Loads the first page again; the old rows stay until it is there. */
    async refresh() {
      Object.assign(list, { page: 1, finished: false })
      await list.ask()
    },

    /** The same without the old rows: under another filter they would mislead. */
    async restart() {
      Object.assign(list, { rows: [], finished: false })
      await list.refresh()
    },

    /** Loads as many rows as there are, so that the scroll position stays. */
    async renew() {
      list.page = 1
      await take(list.rows.length)
    },

    /** Takes a row away once the server has let it go, as `release` tells. */
    async remove(row: Row, release: () => Promise<boolean>) {
      if (!(await release())) return
      list.rows = list.rows.filter(each => source.idOf(each) !== source.idOf(row))
      // A first page that is on its way may still hold the row.
      if (!list.rows.length || (list.busy && list.page === 1)) await list.renew()
    },
  })

  /** Loads the next page, and more of them until there are at least so many rows. */
  async function take(least?: number) {
    Object.assign(list, { busy: true, failed: false })
    const writesNow = writes
    try {
      const known = list.page === 1 ? [] : list.rows
      const { rows, hasNext, next } = await newest(rowsBehind(source, known, list.page, least))
      const before = list.page === 1 ? [] : list.rows
      Object.assign(list, { page: next, finished: !hasNext })
      writesBefore = writesNow
      // A list that is renewed keeps its length, or it would scroll back.
      const atOnce = Math.max(AT_ONCE, list.rows.length - before.length)
      list.rows = [...before, ...rows.slice(0, atOnce)]
      for (let drawn = atOnce; drawn < rows.length; drawn += AT_ONCE) {
        await newest(afterFrame())
        list.rows = [...list.rows, ...rows.slice(drawn, drawn + AT_ONCE)]
      }
    } catch {
      list.failed = true
    }
    list.busy = false
  }

  useAfterBreak(page, () => {
    if (list.page > 1 || list.failed) list.renew()
  })
  return list
}

export type PagedList = ReturnType<typeof usePagedList<unknown>>
