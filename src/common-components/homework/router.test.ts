import { beforeEach, expect, test } from 'vitest'
import type { Page } from '@/core/navigator'
import { notices } from '@/core/notices'
import { stubPages } from '@/testing/pages'
import { usePlatform } from '@/testing/platform'
import { paths, texts } from '@/testing/seen'
import { openHomework, routeOf, type Source } from './router'
import { releaseText, type TaskItem } from './taskRecords'

const platform = usePlatform()
beforeEach(() => {
  notices.alerts = []
})

const NOW = new Date(2026, 2, 5, 8).getTime()
const endDate = new Date(2026, 2, 6, 18, 5).getTime() / 1000

const homework: TaskItem = {
  assessmentId: '1328541900734021633',
  sessionUserTrackingId: '1402338675193065217',
  sessionId: 860142,
  userId: 710301,
  title: 'Unit 6 课后作业',
  subjectId: 1,
  questionCount: 6,
  homeworkType: 'NORMAL',
  isOral: false,
  requiredEmend: false,
  emendStatus: 'STATUS_NULL',
  endDate,
}
const dictation = { homeworkType: 'OCR' }
const due = { requiredEmend: true, emendStatus: 'STATUS_TO_BE' }
const practiceDue = { ...due, emendStatus: 'STATUS_ONLY_ERROR' }
const withheld = { releaseAnswerAtFinish: false }
const published = { ...withheld, endDate: NOW / 1000 }
const photographedSums = { ...dictation, subjectId: 2 }
const failed = (code: number | string) => ({ ...dictation, ocrErrorMsg: { code } })

const SOURCES: Source[] = ['latest', 'history', 'notification', 'message']

/** What opens from each source; one word where all agree. */
test.each<[number | undefined, string, Partial<TaskItem>, string]>([
  [undefined, 'never opened', {}, 'templateEnglish'],
  [1, 'English', {}, 'templateEnglish'],
  [2, 'speaking', { isOral: true }, 'templateOral'],
  [1, 'mathematics', { subjectId: 2 }, 'templateMath'],
  [2, 'Chinese', { subjectId: 3 }, 'templateChinese'],
  [1, 'another subject', { subjectId: 4 }, 'nothing'],
  [2, 'dictation', dictation, 'templateEnglish'],
  [3, 'finished', {}, 'taskReport'],
  [3, 'finished dictation', dictation, 'taskReport'],
  [3, 'corrected', { ...due, emendStatus: 'STATUS_HAS_BEEN' }, 'taskReport'],
  [3, 'correction due', due, 'correction correction taskReport taskReport'],
  [3, 'practice due', practiceDue, 'correction correction taskReport taskReport'],
  [3, 'correction due, withheld', { ...due, ...withheld }, 'taskReport correction taskReport taskReport'],
  [3, 'correction due, published', { ...due, ...published }, 'correction correction taskReport taskReport'],
  [4, 'correction due', due, 'correction correction taskReport taskReport'],
  [4, 'correction due, withheld', { ...due, ...withheld }, 'taskReport correction taskReport taskReport'],
  [4, 'test', {}, 'taskReport templateEnglish taskReport taskReport'],
  [2, 'photographed sums', photographedSums, 'templateMath templateMath templateEnglish templateEnglish'],
  [4, 'dictation', dictation, 'wordTakePhoto'],
  [4, 'photographed sums', photographedSums, 'templateMath templateMath wordTakePhoto wordTakePhoto'],
  [5, 'correction due', due, 'correction correction taskReport taskReport'],
  [5, 'correction due, withheld', { ...due, ...withheld }, 'taskReport correction taskReport taskReport'],
  [5, 'test', {}, 'templateEnglish templateEnglish taskReport taskReport'],
  [5, 'dictation', dictation, 'wordDictationAnalyze'],
  [5, 'unreadable dictation', failed('-1308'), 'wordAgainPhoto'],
  [5, 'failed analysis', failed(7), 'wordAgainPhoto'],
  [6, 'unknown status', {}, 'nothing'],
])('status %s, %s', (statusId, _, more, pages) => {
  const opened = SOURCES.map(
    source => routeOf({ ...homework, ...more, statusId }, source, NOW).to ?? 'nothing',
  )
  const names = opened.map(path => path.split('/').at(-1))
  expect(new Set(names).size === 1 ? names[0] : names.join(' ')).toBe(pages)
})

test('a page learns what it needs of the homework', () => {
  const task = { ...homework, ...withheld, statusId: 3, templateType: 2, AssessmentType: 1 }
  expect(routeOf(task, 'latest', NOW).item).toEqual({
    channel: 'homework',
    prePage: 'taskList',
    title: 'Unit 6 课后作业',
    subjectId: 1,
    statusId: 3,
    homeworkType: 'NORMAL',
    isOral: false,
    templateType: 2,
    AssessmentType: 1,
    assessmentId: '1328541900734021633',
    sessionUserTrackingId: '1402338675193065217',
    sessionId: 860142,
    userId: 710301,
    questionAmount: 6,
    isReview: false,
    requiredEmend: false,
    emendStatus: 'STATUS_NULL',
    releaseAnswerAtFinish: '2026年03月06日18:05',
  })
  expect(routeOf(task, 'history', NOW).item.isReview).toBe(true)
  expect(releaseText(task, endDate * 1000)).toBe('')
})

test('a second tap opens nothing, and the next one works whatever became of the first', async () => {
  platform.signIn()
  stubPages('pages/list')
  const task = { ...homework, ...due, statusId: 3 }
  platform.fail('/sec/homework/type', 500)
  await Promise.all([openHomework(task, 'history'), openHomework(task, 'history')])
  expect(paths()).toEqual(['pages/list'])
  expect(platform.sent('/sec/homework/type')).toHaveLength(1)
  await openHomework({ ...homework, statusId: 1 }, 'latest')
  expect(paths()).toEqual(['pages/list', 'pages/templates/templateEnglish'])
})

test('a slow homework opens nothing once its list was left, and stands in nobody else’s way', async () => {
  platform.signIn()
  const stack = stubPages('pages/home')
  stack.push({ path: 'pages/list' } as Page)
  platform.fail('/sec/homework/type', 200, { delay: 100 })
  const slow = openHomework({ ...homework, ...due, statusId: 3 }, 'history')
  stack.pop()
  await openHomework({ ...homework, statusId: 1 }, 'latest')
  expect(paths()).toEqual(['pages/home', 'pages/templates/templateEnglish'])
  stack.pop()
  await slow
  expect(paths()).toEqual(['pages/home'])
})

test('a homework of a subject that the app does not know says so', async () => {
  stubPages('pages/list')
  await openHomework({ ...homework, subjectId: 4 }, 'latest')
  expect([paths(), texts()]).toEqual([['pages/list'], ['这份练习在这里做不了，问问老师吧~']])
})
