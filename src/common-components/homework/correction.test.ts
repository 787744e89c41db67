import { beforeEach, expect, test } from 'vitest'
import type { Page } from '@/core/navigator'
import { notices } from '@/core/notices'
import { stubPages } from '@/testing/pages'
import { usePlatform } from '@/testing/platform'
import { paths, texts } from '@/testing/seen'
import { chooseIntroduction, startCorrection } from './correction'
import type { LaunchItem } from './launchItem'

const platform = usePlatform()
let stack: Page[]

const homework: LaunchItem = {
  channel: 'homework',
  prePage: 'taskList',
  sessionUserTrackingId: '1402338675011223552',
  subjectId: 1,
  emendTypeCode: 'ERROR_QUESTIONS',
}

beforeEach(() => {
  platform.signIn()
  stack = stubPages('pages/list')
  notices.alerts = []
})

const INTRODUCTION = 'pages/templates/errorCorrection/errorCorrectionIntroduce'
const skip = (errorQuestions: string, errorIntensifyQuestions: string) =>
  JSON.stringify({ errorQuestions, errorIntensifyQuestions })

test.each<[string, string | null, Partial<LaunchItem>, string]>([
  ['nobody has chosen yet', null, {}, INTRODUCTION],
  ['the record cannot be read', '{', {}, INTRODUCTION],
  ['it was skipped for the other kind', skip('', 'needSkip'), {}, INTRODUCTION],
  ['it was skipped', skip('needSkip', 'noSkip'), {}, 'pages/templates/templateEnglish'],
  ['a speaking test', skip('needSkip', ''), { isOral: true }, 'pages/templates/templateEnglish'],
  ['mathematics', skip('needSkip', ''), { subjectId: 2 }, 'pages/templates/templateMath'],
  ['Chinese', skip('needSkip', ''), { subjectId: 3 }, 'pages/templates/templateChinese'],
  ['an unknown kind', skip('needSkip', 'needSkip'), { emendTypeCode: 'NEW' }, INTRODUCTION],
])('the first page of a correction: %s', async (_, stored, more, path) => {
  if (stored) localStorage.setItem('skipEmendIntroduceStatus', stored)
  await startCorrection({ ...homework, ...more })
  expect(paths()).toEqual(['pages/list', path])
})

test('the report of the homework lies below its correction, as it was', async () => {
  const item = { ...homework }
  await startCorrection(item, { reportBelow: true })
  expect(paths()).toEqual(['pages/list', 'pages/templates/taskReport', INTRODUCTION])
  expect(item).toEqual(homework)
  expect(stack[1].data).toEqual(homework)
  expect(stack[2].data).toEqual({
    ...homework,
    channel: 'errorCorrection',
    prePage: 'correctionIntroduce',
    correctionType: 'EMEND',
    HomeworkAssessmentEmendUserTracking: null,
  })
})

test('the pupil hears when the server does not say where to begin', async () => {
  platform.fail('/sec/homework/type', 500)
  await startCorrection(homework, { reportBelow: true })
  expect([paths(), texts()]).toEqual([['pages/list'], ['订正没有打开，请再试一次']])
})

test('the choice for one kind leaves the other alone', () => {
  chooseIntroduction(homework, 'needSkip')
  chooseIntroduction({ ...homework, emendTypeCode: 'ERROR_INTENSIFY_QUESTIONS' }, 'noSkip')
  expect(localStorage.getItem('skipEmendIntroduceStatus')).toBe(skip('needSkip', 'noSkip'))
})
