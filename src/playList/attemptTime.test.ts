import { expect, test } from 'vitest'
import { timestampToTime } from './attemptTime'

/** Written as the server does, eight hours early. */
const written = (...time: [number, number, number, number?, number?]) =>
  `/Date(${new Date(...time).getTime() - 8 * 3_600_000})/`

test.each([
  ['', ''],
  [written(2018, 2, 5, 12, 30), '刚刚'],
  [written(2018, 2, 5, 10, 15), '3小时前'],
  // Only the hours of the day are compared.
  [written(2018, 2, 5, 10, 50), '3小时前'],
  [written(2018, 2, 4, 23, 59), '昨天'],
  [written(2018, 2, 3), '前天'],
  [written(2018, 2, 2, 23, 59), '03月02日'],
  [written(2017, 2, 5, 13), '03月05日'],
])('%s reads "%s"', (text, label) => {
  expect(timestampToTime(text, new Date(2018, 2, 5, 13, 20))).toBe(label)
})
