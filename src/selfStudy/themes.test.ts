import { expect, test } from 'vitest'
import type { ReadingTheme } from './selfStudyService'
import { themesShown } from './themes'

/** Each theme by its place in the order of study; a "-" marks a locked one. */
const themesOf = (text: string) =>
  text.split(' ').map(place => {
    const sequenceNum = Math.abs(Number(place))
    return { sequenceNum, unlocked: Number(place) > 0 } as ReadingTheme
  })

test.each([
  ['1 2 -3', '1 2 3'],
  ['3 -4 2', '3 4 2'],
  ['1 2 3 -4 -5 -6', '1 2 3 4'],
  ['-6 -5 -4 -3 2 1', '1 2 3 4'],
  ['1 2 3 4 -5 -6', '3 4 5 6'],
  ['1 2 3 4 5 -6', '3 4 5 6'],
  ['1 2 3 4 5 6', '3 4 5 6'],
  ['6 5 4 3 2 1', '4 3 2 1'],
  ['-6 -5 -4 3 2 1', '2 3 4 5'],
  ['-5 -4 -3 2 -1', '2 1 3'],
])('of the themes %s the tab shows %s', (themes, shown) => {
  expect(themesShown(themesOf(themes)).map(({ sequenceNum }) => sequenceNum)).toEqual(
    shown.split(' ').map(Number),
  )
})
