import { expect, test } from 'vitest'
import type { Question } from '@/common-components/questions/records'
import { openNumbers, percentOf } from './answers'
import { nextOf, startAt, stepsOf } from './levels'
import type { ReadingLevel } from './readingService'

test.each([
  ['the last open level', [true, true, false, false], 1],
  ['the last of all', [true, true, true], 2],
  ['the first, though it is locked', [false, false], 0],
])('the pupil goes on at %s', (_, open, index) => {
  expect(startAt(open.map(isUnlocked => ({ isUnlocked }) as ReadingLevel))).toBe(index)
})

const all = {
  isUnlocked: true,
  isWordCardAllowPlay: true,
  isArticleAllowPlay: true,
  isWordPracticeAllowPlay: true,
}

/** Whatever the server allows, a step waits for those before it. */
test.each([
  [
    { wordCard: false, articleCorrectPercent: null, vocabularyTimeCost: null },
    [true, false, false],
    ['', '', ''],
    '词汇卡片',
  ],
  [
    { wordCard: true, articleCorrectPercent: null, vocabularyTimeCost: null },
    [true, true, false],
    ['已完成', '', ''],
    '文章练习',
  ],
  [
    { wordCard: true, articleCorrectPercent: 0, vocabularyTimeCost: null },
    [true, true, true],
    ['已完成', '0%', ''],
    '词汇练习',
  ],
  [
    { wordCard: true, articleCorrectPercent: 67, vocabularyTimeCost: 65 },
    [true, true, true],
    ['已完成', '67%', '1分05秒'],
    '词汇卡片',
  ],
])('after %j the steps are open: %j', (reached, open, results, next) => {
  const steps = stepsOf({ ...all, ...reached } as ReadingLevel)
  expect(steps.map(({ mayOpen }) => mayOpen)).toEqual(open)
  expect(steps.map(({ result }) => result)).toEqual(results)
  expect(nextOf(steps)?.name).toBe(next)
})

/** Each question by the place of its right option; -1 when it has none. */
test.each([
  [[0, 1, 2], [0, 1, 0], 67],
  [[0, 0, 0, 0, 0, 0, 0, 0], [0, 1, 1, 1, 1, 1, 1, 1], 13],
  [[1, 1], [0, 0], 0],
  [[-1, 1], [0, 1], 50],
])('of the right options %j the pupil chose %j: %i%%', (right, chosen, percent) => {
  const questions = right.map(place => ({
    Options: [0, 1, 2].map(index => ({ IsOptionCorrect: index === place })),
  }))
  expect(percentOf(questions as Question[], chosen)).toBe(percent)
})

test('open questions are told by their numbers', () => {
  expect(openNumbers([0, null, 2, null])).toEqual([2, 4])
})
