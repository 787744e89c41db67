import type { ErrorBookRow } from '@/common-components/errorBookService'

type Row = Pick<ErrorBookRow<unknown>, 'id' | 'favoured'>

/** What has been loaded of a list of wrong questions: rows that follow one another. It grows at both ends. */
export interface LoadedRows<R extends Row = Row> {
  /** Each with its heart as the list shows it. */
  rows: (R & { wasFavoured: boolean })[]
  /** Where the first of them stands in the whole list. */
  first: number
  /** The length of the whole list. */
  total: number
  pageSize: number
  /** The list holds favourites alone: on the server it loses a row together with its heart. */
  isFavoured: boolean
}

const endOf = ({ first, rows }: LoadedRows) => first + rows.length

const countLost = ({ isFavoured, rows }: LoadedRows) =>
  isFavoured ? rows.filter(({ favoured }) => !favoured).length : 0

/** The page before what is there, or the one behind it. */
export const pageBeside = (list: LoadedRows, isBefore: boolean) =>
  isBefore
    ? Math.ceil(list.first / list.pageSize)
    : Math.floor((endOf(list) - countLost(list)) / list.pageSize) + 1

/** The list with one more page. What was there keeps its place, even if the server's list has changed meanwhile. */
export function withPage<R extends Row>(
  list: LoadedRows<R>,
  isBefore: boolean,
  answer: { total: number; rows: R[] },
): LoadedRows<R> {
  const known = new Set(list.rows.map(({ id }) => id))
  const fresh = answer.rows
    .filter(({ id }) => !known.has(id))
    .map(row => ({ ...row, wasFavoured: row.favoured }))
  const grown = isBefore
    ? { ...list, first: list.first - fresh.length, rows: [...fresh, ...list.rows] }
    : { ...list, rows: [...list.rows, ...fresh] }
  const isEnd = !isBefore && !fresh.length
  return { ...grown, total: isEnd ? endOf(grown) : Math.max(answer.total + countLost(grown), endOf(grown)) }
}

/** The loaded place that is nearest to this one. */
export const nearestTo = (list: LoadedRows, position: number) =>
  Math.min(Math.max(position, list.first), endOf(list) - 1)

/** The hearts that the pupil has turned. */
export const turnedHearts = ({ rows }: LoadedRows) =>
  rows
    .filter(({ favoured, wasFavoured }) => favoured !== wasFavoured)
    .map(({ id, favoured }) => ({ id, favoured }))
