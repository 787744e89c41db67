import { expect, test } from 'vitest'
import { LISTS } from './oldWebViews'

const isOver = (limit: number) => (item: number) => item > limit

test.each<[method: keyof typeof LISTS, ...parameters: unknown[]]>([
  ['at', 0],
  ['at', -1],
  ['at', -4],
  ['at', 1.7],
  ['at', Number.NaN],
  ['findLast', isOver(2)],
  ['findLast', isOver(10)],
  ['findLastIndex', isOver(2)],
  ['findLastIndex', isOver(10)],
  ['toReversed'],
  ['toSorted'],
  ['toSorted', (one: number, other: number) => one - other],
  ['toSpliced'],
  ['toSpliced', 1],
  ['toSpliced', -1, 1, 'new', 'newer'],
  ['with', -1, 'new'],
])('an old web view learns %s(%s) as new ones know it', (method, ...parameters) => {
  const list = [3, 10, 2]
  const expected = Reflect.apply(Array.prototype[method], list, parameters)
  expect(Reflect.apply(LISTS[method], list, parameters)).toEqual(expected)
  expect(list).toEqual([3, 10, 2])
})
