import { shallowReactive } from 'vue'

/** Turns the pages of a list that came as a whole. */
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
