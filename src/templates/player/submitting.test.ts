import { expect, test } from 'vitest'
import type { SubmitData, SubmitGroup, SubmitQuestion } from './records'
import { confirmation, updateHint, wrongQuestionIds } from './submitting'

const group = (GroupType: number, ...questions: Partial<SubmitQuestion>[]) =>
  ({
    GroupType,
    FeedbackViewed: false,
    Questions: questions.map(more => ({ UserResponse: [], BlankAnswers: [], ...more })),
  }) as unknown as SubmitGroup
const payload = (groups: SubmitGroup[], more: Partial<SubmitData> = {}) =>
  ({ QuestionCategorys: [{ QuestionGroups: groups }], ...more }) as SubmitData

const open = group(1, {})
const answered = group(1, { UserResponse: [2] })
const writing = group(30, {})
const heard = group(19, { IsQuestionCorrect: 1 })
const marked = { WritingTotalScore: 20 }

test.each<[string, SubmitData, string]>([
  ['everything is answered', payload([answered]), '提交后就无法修改作答<br><small>'],
  [
    'a blank is empty',
    payload([group(2, { BlankAnswers: ['', ''] }, { BlankAnswers: ['', 'a'] })]),
    '你还有1道题没',
  ],
  [
    'a checked group has no answer',
    payload([{ ...open, FeedbackViewed: true }]),
    '提交后就无法修改作答<br><small>',
  ],
  [
    'a word was not recorded',
    payload([group(4, { OralScore: -1 }, { OralScore: 0 })]),
    '你还有1道题没有做完',
  ],
  ['a writing has no photograph', payload([answered, writing], marked), '你还有1道作文题没有做完'],
  ['both are open', payload([open, open, writing], marked), '你还有2道题,以及1道作文题没有做完'],
  [
    'a writing has its photograph',
    payload([writing], { ...marked, ImageResourceUUIDList: ['a'] }),
    '提交后就无法修改作答<br><small>',
  ],
  ['nobody marks the writing', payload([writing]), '提交后就无法修改作答<br><small>'],
  ['a dictation waits for its photographs', payload([heard]), '进入拍照上传环节后'],
  [
    'words were not heard',
    payload([group(19, {}), group(19, {})]),
    '你还有2个词没有听<br>进入拍照上传环节后',
  ],
])('the pupil is told when %s', (_, submitData, text) => {
  expect(confirmation(submitData).replace(/<\/?b>/g, '')).toMatch(new RegExp(`^${text}`))
})

test('a writing whose photograph is on its way is not open', () => {
  const submitData = payload([writing], marked)
  expect([false, true].map(isComing => confirmation(submitData, isComing).includes('没有做完'))).toEqual([
    true,
    false,
  ])
})

test.each([
  ['a kind that came after this version', [answered, group(99)], true],
  ['words to read aloud, which this player leaves out', [answered, group(4)], false],
  ['a spoken answer', [group(13, { OralScore: 80 })], false],
  ['an article without questions', [group(2)], false],
])('whoever hands in hears that the app is too old: %s', (_, groups, isTold) => {
  expect(updateHint(payload(groups)) !== '').toBe(isTold)
})

test('lessons are found for the wrong single questions of a practice', () => {
  const wrong = (QuestionId: number) => group(1, { QuestionId, IsQuestionCorrect: 0 })
  const groups = [wrong(7), group(1, { IsQuestionCorrect: 1 }), group(2, { IsQuestionCorrect: 0 }), wrong(9)]
  expect(wrongQuestionIds(payload(groups))).toEqual([
    { questId: 1, questionId: 7 },
    { questId: 4, questionId: 9 },
  ])
})
