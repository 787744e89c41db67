import { expect, test } from 'vitest'
import { type LoadedRows, nearestTo, pageBeside, turnedHearts, withPage } from './loadedRows'

const SIZE = 20
const rowsFrom = (id: number, count = SIZE) =>
  Array.from({ length: count }, (_, index) => ({ id: id + index, favoured: true }))

const open = (position: number, isFavoured = false): LoadedRows => ({
  rows: [],
  first: position - (position % SIZE),
  total: 0,
  pageSize: SIZE,
  isFavoured,
})
const idAt = ({ rows, first }: LoadedRows, position: number) => rows[position - first]?.id

test.each([
  [0, 1, 0],
  [19, 1, 0],
  [20, 2, 20],
  [45, 3, 40],
])('opened at %i the list begins with page %i', (position, page, first) => {
  const list = open(position)
  expect(pageBeside(list, false)).toBe(page)
  expect(withPage(list, false, { total: 46, rows: rowsFrom(first) }).first).toBe(first)
})

test('the list grows at both ends, and every row keeps its place', () => {
  const second = withPage(open(20), false, { total: 46, rows: rowsFrom(20) })
  expect([true, false].map(isBefore => pageBeside(second, isBefore))).toEqual([1, 3])

  const both = withPage(second, true, { total: 46, rows: rowsFrom(0) })
  const all = withPage(both, false, { total: 46, rows: rowsFrom(40, 6) })
  expect([0, 19, 20, 45].map(position => idAt(all, position))).toEqual([0, 19, 20, 45])
  expect(all.total).toBe(46)
})

test('a page with nothing new ends the list there', () => {
  const first = withPage(open(0), false, { total: 46, rows: rowsFrom(0) })
  const ended = withPage(first, false, { total: 46, rows: [] })
  expect(ended.total).toBe(20)
  expect(nearestTo(ended, 20)).toBe(19)

  const second = withPage(open(20), false, { total: 46, rows: rowsFrom(20) })
  const kept = withPage(second, true, { total: 46, rows: [] })
  expect(nearestTo(kept, 19)).toBe(20)
})

test('a list of favourites skips none of them after hearts were taken away', () => {
  const list = withPage(open(0, true), false, { total: 46, rows: rowsFrom(0) })
  for (const row of list.rows.slice(3, 5)) row.favoured = false
  // The server's first page holds two more rows now.
  expect(pageBeside(list, false)).toBe(1)
  const grown = withPage(list, false, { total: 44, rows: [...rowsFrom(0, 3), ...rowsFrom(5, 17)] })
  expect([19, 20, 21, 22].map(position => idAt(grown, position))).toEqual([19, 20, 21, undefined])
  expect(grown.total).toBe(46)
  expect(pageBeside(grown, false)).toBe(2)
})

test('a heart that was turned twice has not changed', () => {
  const list = withPage(open(0), false, { total: 2, rows: rowsFrom(7, 2) })
  list.rows[0].favoured = false
  expect(turnedHearts(list)).toEqual([{ id: 7, favoured: false }])
  list.rows[0].favoured = true
  expect(turnedHearts(list)).toEqual([])
})
