import { daysBetween } from '@/common-components/filters'
import { serverTime } from '@/core/http'
import { isEmpty, twoDigits } from '@/core/util'

const HOUR = 3_600_000
/** The server writes these times eight hours early. */
const OFFSET = 8 * HOUR

/** When an attempt ended, from a text that holds its milliseconds between brackets. */
export function timestampToTime(text: string | null | undefined, now = new Date(serverTime())) {
  if (isEmpty(text)) return ''
  const time = new Date(Number.parseInt(text.split('(')[1], 10) + OFFSET)
  const days = daysBetween(time, now)
  if (days === 0) {
    return now.getTime() - time.getTime() < HOUR ? '刚刚' : `${now.getHours() - time.getHours()}小时前`
  }
  return ['', '昨天', '前天'][days] ?? `${twoDigits(time.getMonth() + 1)}月${twoDigits(time.getDate())}日`
}
