import { expect, test } from 'vitest'
import { follow, type Point, WHOLE } from './photoView'

const points = (...places: [number, number][]): Point[] => places.map(([x, y]) => ({ x, y }))
const around = (x: number, y: number, half: number) => points([x - half, y], [x + half, y])

test.each([
  ['a finger moves it', points([10, 10]), points([30, 5]), { x: 20, y: -5, scale: 1 }],
  [
    'two fingers that part enlarge it',
    around(100, 50, 20),
    around(100, 50, 40),
    { x: -100, y: -50, scale: 2 },
  ],
  ['five times is the most', around(0, 0, 10), around(0, 0, 100), { x: 0, y: 0, scale: 5 }],
  ['a third is the least', around(0, 0, 100), around(0, 0, 10), { x: 0, y: 0, scale: 1 / 3 }],
  ['fingers on one spot', around(0, 0, 0), around(0, 0, 2), { x: 0, y: 0, scale: 4 }],
])('%s', (_, before, now, view) => {
  expect(follow(WHOLE, before, now)).toEqual(view)
})
