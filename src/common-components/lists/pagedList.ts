import { shallowReactive } from 'vue'
import { useAfterBreak } from '@/core/afterBreak'
import type { CountedPage } from '@/core/http'
import { usePage } from '@/core/page'
import { afterFrame } from '@/core/util'

/** A cheap phone draws no more in one go without a halt under the thumb. */
const AT_ONCE = 3

/**
 * A list that comes in pages. `load` asks for one page by whatever filter holds at that moment; when the filter
 * changes, call `refresh`. Only the newest answer counts, so that pages of two filters never mix.
 * `hasNext` is asked after each answer that has no `total`; without one a full page lets more be expected.
 * Whoever comes back to it after a break finds it up to date.
 */
export function usePagedList<Row>(
  load: (page: number, pageSize: number) => Promise<Row[] | CountedPage<Row>>,
  pageSize = 20,
  hasNext = (rows: Row[], asked: number) => rows.length === asked,
) {
  const page = usePage()
  const newest = page.latest()
  const list = shallowReactive({
    rows: [] as Row[],
    /** The page that is asked for next, or that did not come. */
    page: 1,
    busy: false,
    /** There is no more. */
    finished: false,
    failed: false,

    ask: () => take(1),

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

  /** Several pages come as one long one. */
  async function take(pages: number) {
    Object.assign(list, { busy: true, failed: false })
    try {
      const asked = pages * pageSize
      const answer = await newest(load(list.page, asked))
      const rows = Array.isArray(answer) ? answer : answer.rows
      const before = list.page === 1 ? [] : list.rows
      list.page += pages
      list.finished = Array.isArray(answer)
        ? !hasNext(rows, asked)
        : !rows.length || (list.page - 1) * pageSize >= answer.total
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

  /** All that stands there, so that nothing moves under the eyes of a pupil who has scrolled down. */
  useAfterBreak(page, () => {
    const pages = list.page - 1
    if (!pages && !list.failed) return
    list.page = 1
    take(Math.max(1, pages))
  })
  return list
}

export type PagedList = ReturnType<typeof usePagedList<unknown>>
