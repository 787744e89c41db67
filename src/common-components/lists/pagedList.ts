import { shallowReactive } from 'vue'
import type { CountedPage } from '@/core/http'
import { usePage } from '@/core/page'
import { afterFrame } from '@/core/util'

/** A cheap phone draws no more in one go without a halt under the thumb. */
const AT_ONCE = 3

/**
 * A list that comes in pages. `load` asks for one page by whatever filter holds at that moment; when the filter
 * changes, call `refresh`. Only the newest answer counts, so that pages of two filters never mix.
 * `hasNext` is asked after each answer that has no `total`; without one a full page lets more be expected.
 */
export function usePagedList<Row>(
  load: (page: number, pageSize: number) => Promise<Row[] | CountedPage<Row>>,
  pageSize = 20,
  hasNext = (rows: Row[]) => rows.length === pageSize,
) {
  const newest = usePage().latest()
  const list = shallowReactive({
    rows: [] as Row[],
    /** The page that is asked for next, or that did not come. */
    page: 1,
    busy: false,
    /** There is no more. */
    finished: false,
    failed: false,

    async ask() {
      Object.assign(list, { busy: true, failed: false })
      try {
        const answer = await newest(load(list.page, pageSize))
        const rows = Array.isArray(answer) ? answer : answer.rows
        const before = list.page === 1 ? [] : list.rows
        list.finished = Array.isArray(answer)
          ? !hasNext(rows)
          : !rows.length || list.page * pageSize >= answer.total
        list.page++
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
    },

    async nextPage() {
      if (!list.busy && !list.finished) await list.ask()
    },

    /** Begins anew; the old rows stay until the new ones are there. */
    async refresh() {
      Object.assign(list, { page: 1, finished: false })
      await list.ask()
    },

    /** Begins anew without them: under another filter they would only mislead. */
    async restart() {
      Object.assign(list, { rows: [], finished: false })
      await list.refresh()
    },
  })
  return list
}

export type PagedList = ReturnType<typeof usePagedList<unknown>>
