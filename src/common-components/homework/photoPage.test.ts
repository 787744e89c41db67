import { expect, test } from 'vitest'
import { photoPage } from './photoPage'
import type { TaskItem } from './taskRecords'

const failed = (code: number | string) => ({ statusId: 5, ocrErrorMsg: { code } })
const UNREADABLE = [23, -1102, -1300, '-1308', -9011, -9003]

/** What opens without saved photographs, and with them; one word where both agree. */
test.each<[string, Partial<TaskItem>, string]>([
  ['photographs are due', { statusId: 4 }, 'wordTakePhoto wordAgainAnalyze'],
  ['the analysis runs', { statusId: 5 }, 'wordDictationAnalyze'],
  ['an empty error', { statusId: 5, ocrErrorMsg: {} as never }, 'wordDictationAnalyze'],
  ...UNREADABLE.map((code): [string, Partial<TaskItem>, string] => [
    `unreadable, ${code}`,
    failed(code),
    'wordAgainPhoto',
  ]),
  ['another failure', failed(-1), 'wordAgainPhoto wordAgainAnalyze'],
  ['a failure without a number', failed(0), 'wordAgainPhoto wordAgainAnalyze'],
])('%s', (_, task, pages) => {
  const opened = [photoPage(task), photoPage(task, true)].map(path => path.split('/').at(-1))
  expect([...new Set(opened)].join(' ')).toBe(pages)
})
