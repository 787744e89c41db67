import { dayFilter } from '@/common-components/filters'
import { usePagedList } from '@/common-components/lists/pagedList'
import type { Answer, CountedPage } from '@/core/http'

/** What was earned or spent, as the pupil reads it. */
export interface LogLine {
  date: string
  event: string
  points: string
}

const PAGE_SIZE = 100

export const lineOf = (seconds: number, event: string, points: number): LogLine => ({
  date: dayFilter(seconds),
  event,
  points: points > 0 ? `+${points}` : String(points ?? 0),
})

export function useLog<Row>(
  ask: (page: { pageNo: number; pageSize: number }) => Promise<Answer<CountedPage<Row>>>,
  line: (row: Row) => LogLine,
) {
  return usePagedList<LogLine>(
    async (pageNo, pageSize) => {
      const { data } = await ask({ pageNo, pageSize })
      return { ...data, rows: data.rows.map(line) }
    },
    null,
    PAGE_SIZE,
  )
}
