import { beforeEach, expect, test, vi } from 'vitest'
import { gameProgress, readingProgress } from './progress'

const game = (levelId: number) =>
  gameProgress<{ count: number }>({ typeCode: 'MATCHING_WORD', textbookId: 7, levelId })
const step = (name: 'articleExamTemplateData' | 'vocExamTemplate', articleThemeId: number) =>
  readingProgress<{ answerData: number | null }>(name, { textbookId: 7, articleThemeId, levelId: 1 })

beforeEach(() => localStorage.clear())

test('each level of a game keeps its own state until it is finished', () => {
  game(1).write({ count: 3 })
  game(2).write({ count: 5 })
  game(1).clear()
  expect([game(1).read(), game(2).read(), game(3).read()]).toEqual([undefined, { count: 5 }, undefined])
})

test('the steps of a reading level are kept apart, in the form that older versions read', () => {
  step('articleExamTemplateData', 40).write({ answerData: 1 })
  step('vocExamTemplate', 40).write({ answerData: 2 })
  step('vocExamTemplate', 41).write({ answerData: 3 })
  expect(step('articleExamTemplateData', 40).read()).toEqual({ answerData: 1 })
  expect(JSON.parse(localStorage.getItem('selfStudyReadingTemlateData_7') ?? '')).toEqual([
    {
      articleThemeId: 40,
      levelList: [
        { levelId: 1, articleExamTemplateData: { answerData: 1 }, vocExamTemplate: { answerData: 2 } },
      ],
    },
    { articleThemeId: 41, levelList: [{ levelId: 1, vocExamTemplate: { answerData: 3 } }] },
  ])
})

test('empty fields of an older version are no state', () => {
  step('articleExamTemplateData', 40).write({ answerData: null })
  expect(step('articleExamTemplateData', 40).read()).toBeUndefined()
})

test('neither a broken record nor a full storage keeps a pupil from playing', () => {
  localStorage.setItem('vocabularyEliminateTemplateData_7', '{"levelId":')
  expect(game(1).read()).toBeUndefined()
  vi.spyOn(console, 'warn').mockReturnValue()
  vi.spyOn(Storage.prototype, 'setItem').mockImplementationOnce(() => {
    throw new Error('full')
  })
  expect(() => game(1).write({ count: 1 })).not.toThrow()
})
