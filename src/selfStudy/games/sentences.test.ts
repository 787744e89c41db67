import { expect, test } from 'vitest'
import { judge } from './sentences'

/** The pieces as the pupil has placed them, each with its right place. */
const placed = (text: string) =>
  text.split(' ').map((piece, optionId) => {
    const [optionText, sortOrder] = piece.split(':')
    return { optionId, optionText, sortOrder: Number(sortOrder) }
  })

test.each([
  ['I:1 am:2 here:3', true],
  ['am:2 I:1 here:3', false],
  // Places may begin anywhere and leave some out.
  ['I:0 am:4 here:9', true],
  // Two pieces with the same word.
  ['the:4 cat:2 and:3 the:1 dog:5', true],
  ['the:4 dog:5 and:3 the:1 cat:2', false],
])('the order "%s" is judged %s', (pieces, isCorrect) => {
  const { translation, ...judged } = judge(placed(pieces))
  expect(judged).toEqual({ isCorrect })
  expect(translation.split(' ')).toHaveLength(pieces.split(' ').length)
})
