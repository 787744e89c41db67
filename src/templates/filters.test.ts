import { expect, test } from 'vitest'
import * as filters from './filters'

const call = filters as unknown as Record<string, (...values: unknown[]) => unknown>

const options = [{ IsOptionCorrect: false }, { IsOptionCorrect: true }, { IsOptionCorrect: true }]
const groupOf = (count: number) => ({ Questions: Array(count).fill({}) })
const categorys = [{ QuestionGroups: [groupOf(3), groupOf(2)] }, { QuestionGroups: [groupOf(4), groupOf(1)] }]

test.each<[string, unknown[], unknown]>([
  ['backTime', ['59.9'], '00:59'],
  ['backTime', [3600], '01:00:00'],
  ['backTime', [3725], '01:02:05'],
  ['backTime', [0], ''],
  ['backTime', ['soon'], ''],
  ['countTimeFilter', [65.9], '01:05'],
  ['countTimeFilter', [36000], '10:00:00'],
  ['countTimeFilter', [undefined], '00:00'],
  ['countTimeFilter', [Number.POSITIVE_INFINITY], '--:--'],
  ['notAnswerFilter', [[]], true],
  ['notAnswerFilter', [[{}, { IsSelectedByUser: true }]], false],
  ['optionCorrectFilter', [options, 'correct'], 'B'],
  ['optionCorrectFilter', [options, 'user'], ''],
  ['userInputAnswerFilter', [' it’s ', { OptionText: ["it's"] }], true],
  ['userInputAnswerFilter', ["it's", { OptionText: ['it’s'] }], true],
  ['userInputAnswerFilter', ['', { OptionText: [''] }], false],
  ['userInputAnswerFilter', ['it', undefined], false],
  ['indexFilter', [0, { categorys, categoryIndex: 1, groupIndex: 1 }], 10],
  ['indexFilter', [2, { categorys, categoryIndex: 1 }], 3],
  ['indexChinaFilter', [3], '四'],
  ['indexChinaFilter', [4], ''],
  [
    'answerStyleFilter',
    [{ questionNumber: 3, UserResponse: [] }, { questionActiveIndex: 3 }],
    'currentQuestionNum blank',
  ],
  ['answerStyleFilter', [{ questionNumber: 3, UserResponse: [2] }, { questionActiveIndex: 4 }], 'complete'],
  ['answerStyleFilter', [{ questionNumber: 3, BlankAnswers: ['', 'a'] }, {}], 'complete'],
  ['answerStyleFilter', [{ questionNumber: 3, BlankAnswers: ['', ''] }, {}], 'blank'],
  ['answerStyleFilter', [{ questionNumber: 3, OralScore: -1 }, {}], 'blank'],
  ['answerStyleFilter', [{ questionNumber: 3, OralScore: 0 }, {}], 'complete'],
  ['answerStyleFilter', [{ questionNumber: 3 }, { feedbackView: true }], 'complete'],
  [
    'answerStyleFilter',
    [{ questionNumber: 3 }, { groupType: 30, submitData: { ImageResourceUUIDList: ['a'] } }],
    'complete',
  ],
  ['answerStyleFilter', [undefined, undefined], 'blank'],
])('%s of %j is %j', (name, values, result) => {
  expect(call[name](...values)).toBe(result)
})

test('typed blanks are shown marked, as text, and kept normalised', () => {
  const answers = ['', ' it’s', '<b>', 'x']
  const marks = {
    optionArray: [{ OptionText: ['a'] }, { OptionText: ["it's"] }, { OptionText: ['b'] }, undefined],
    firstLetter: '',
    questionType: 3,
  }
  const html = filters.userBlankAnswerFilter(answers, marks)
  expect(answers).toEqual(['', "it's", '<b>', 'x'])
  expect(html.split(' , ')).toEqual([
    `<span class="kvo_blank_text_error">${'&nbsp;'.repeat(6)}</span>`,
    '<span class="kvo_blank_text_correct">it\'s</span>',
    '<span class="kvo_blank_text_error">&#60;b&#62;</span>',
    '',
  ])
  expect(filters.userBlankAnswerFilter(answers, { ...marks, releaseAnswerAtFinish: true })).toContain(
    '<span class="kvo_blank_text_compelte">it\'s</span>',
  )
})

test('a blank after a given letter shows that letter first', () => {
  const marks = { optionArray: [{ OptionText: ['pple'] }], firstLetter: 'a', questionType: 7 }
  expect(filters.userBlankAnswerFilter(['pple'], marks)).toBe(
    '<span class="deepFont">a</span><span class="kvo_answer_correct">pple</span>',
  )
  expect(filters.userBlankAnswerFilter([''], marks)).toBe('<span class="kvo_answer_error">未作答</span>')
})
