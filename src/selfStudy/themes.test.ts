import { expect, test } from 'vitest'
import type { ReadingTheme } from './selfStudyService'
import { themesShown } from './themes'

/** Each theme by its place; a "-" marks a locked one. */
const themesOf = (text: string) =>
  text.split(' ').map(place => {
    const sequenceNum = Math.abs(Number(place))
    return { sequenceNum, unlocked: Number(place) > 0 } as ReadingTheme
  })

test.each([
  ['1 2 -3', '1 2 3'],
  ['1 2 3 -4 -5 -6', '1 2 3 4'],
  ['1 2 3 4 -5 -6', '3 4 5 6'],
  ['1 2 3 4 5 -6', '3 4 5 6'],
  ['1 2 3 4 5 6', '3 4 5 6'],
  ['1 -2 3 4 -5 -6', '3 4 2 5'],
])('of the themes %s the tab shows %s', (themes, shown) => {
  expect(themesShown(themesOf(themes)).map(({ sequenceNum }) => sequenceNum)).toEqual(
    shown.split(' ').map(Number),
  )
})
