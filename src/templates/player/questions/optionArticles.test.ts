import { expect, test } from 'vitest'
import type { DisplayGroup, Question } from '../records'
import { articleKind } from './optionArticles'

test('the box of a correction has the words of right answers at its end', () => {
  const question = { BlankId: 8 } as Question
  const group = {
    Article: {
      ArticleType: 'D',
      ArticleText: '[1_early] [2_fresh:::new]',
      ArticleBlanks: [
        { BlankId: 7, Sequence: '1', BlankText: 'early' },
        { BlankId: 8, Sequence: '2', BlankText: 'fresh:::new' },
        { BlankId: 0, Sequence: '', BlankText: 'late' },
      ],
      ArticleQuestions: [question],
    },
  } as DisplayGroup
  const wordsOf = (isCorrection: boolean) =>
    articleKind(group, isCorrection)
      .choices.options(question, { BlankAnswers: ['A'] } as never)
      .map(({ OptionText, IsOptionCorrect }) => [OptionText[0], IsOptionCorrect])
  const box = [
    ['fresh', true],
    ['late', false],
  ]
  expect(wordsOf(false)).toEqual(box)
  expect(wordsOf(true)).toEqual([...box, ['early', false]])
})
