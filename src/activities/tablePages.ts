import { shallowReactive } from 'vue'

/** Splits a list that was loaded as a whole into pages. */
export function tablePages<Row>(rows: Row[], pageSize: number) {
  const table = shallowReactive({
    currentPage: 1,
    allPages: Math.ceil(rows.length / pageSize),
    get rows(): Row[] {
      return rows.slice((table.currentPage - 1) * pageSize, table.currentPage * pageSize)
    },
    prevClick() {
      if (table.currentPage > 1) table.currentPage--
    },
    nextClick() {
      if (table.currentPage < table.allPages) table.currentPage++
    },
  })
  return table
}

export type TablePages<Row = unknown> = ReturnType<typeof tablePages<Row>>
