import { expect, test } from 'vitest'
import { indexFilter, markOfFinished, partsInCorrection, partsInReport, partsOnSheet, ringsOf } from './rings'

const group = (GroupType: number, count = 1, QuestionTypeTitle?: string, QuestionTypeId?: number) => ({
  GroupType,
  QuestionTypeId,
  QuestionTypeTitle,
  Questions: Array.from({ length: count }, () => ({})),
})
const category = (CategoryTitle: string, ...QuestionGroups: ReturnType<typeof group>[]) => ({
  CategoryTitle,
  QuestionGroups,
})
const rules = { markOf: () => 'blank' as const, parts: partsOnSheet }

test('questions are numbered through, and a type is named once', () => {
  const categories = ringsOf(
    [
      category('口语运用', group(4, 2, '跟读', 44), group(4, 1, '跟读', 44), group(5, 1, '猜词', 45)),
      category('阅读', group(2, 2, '阅读理解')),
    ],
    { ...rules, current: 5 },
  )
  expect(categories.map(({ title }) => title)).toEqual(['', '阅读'])
  const rings = categories.flatMap(each => each.rings)
  expect(rings.map(({ number }) => number)).toEqual([1, 2, 3, 4, 5, 6])
  expect(rings.map(({ heading }) => heading ?? '')).toEqual(['跟读', '', '', '猜词', '阅读理解', ''])
  expect(rings.findIndex(({ isCurrent }) => isCurrent)).toBe(4)
  expect(rings[5].position).toEqual({ categoryIndex: 1, groupIndex: 0, questionIndex: 1 })
})

test('a category without groups and a group without questions have no rings', () => {
  const withoutGroups = { CategoryTitle: '听力' }
  const QuestionGroups = [{ GroupType: 2 }, group(2)]
  const categories = ringsOf([withoutGroups, { CategoryTitle: '阅读', QuestionGroups }] as never, rules)
  expect(categories.map(({ rings }) => rings.map(({ number }) => number))).toEqual([[], [1]])
})

test('a question without a place is counted within its group', () => {
  const categorys = [category('', group(1, 3), group(1, 2)), category('', group(1, 4), group(1))]
  expect(indexFilter(0, { categorys, categoryIndex: 1, groupIndex: 1 })).toBe(10)
  expect(indexFilter(2, { categorys, categoryIndex: 1 })).toBe(3)
})

/** Kinds of groups in a row; a line stands where the numbers are parted. */
test.each([
  ['an answer sheet', partsOnSheet, '1 1 | 15 | 2 | 7 | 6 | 6 | 4 4'],
  ['a report', partsInReport, '1 1 | 15 | 2 | 7 | 6 | 6 4 4'],
  ['a correction', partsInCorrection, '1 1 | 15 | 2 | 7 6 | 6 | 4 4'],
])('lines between the groups of %s', (_, parts, expected) => {
  const types = expected.split(/[ |]+/).map(Number)
  const [{ rings }] = ringsOf([category('', ...types.map(type => group(type)))], { ...rules, parts })
  const seen = rings.map(({ hasLine }, index) => `${types[index]}${hasLine ? ' |' : ''}`).join(' ')
  expect(seen).toBe(expected)
})

test.each([
  ['correct', 1, { isRight: true }],
  ['wrong', 1, {}],
  ['yellow', 1, { isRight: true, isWithheld: true }],
  ['approved', 30, { isWithheld: true, isWritingMarked: true }],
  ['pendingApproval', 30, { isRight: true }],
])('%s', (mark, type, standing) => {
  const none = { isRight: false, isWithheld: false, isWritingMarked: false }
  expect(markOfFinished(type, { ...none, ...standing })).toBe(mark)
})
