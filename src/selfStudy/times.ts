import { twoDigits } from '@/core/util'

function written(seconds: number) {
  const minutes = Math.floor(seconds / 60)
  if (!minutes) return `${seconds}秒`
  const rest = `${twoDigits(seconds % 60)}秒`
  if (minutes < 60) return `${minutes}分${rest}`
  return `${Math.floor(minutes / 60)}小时${twoDigits(minutes % 60)}分${rest}`
}

/** How long something took, with its thousandths behind: "45秒517"; empty for no time at all. */
export function timeFilter(milliseconds?: number | null) {
  if (!milliseconds || milliseconds < 0) return ''
  return written(Math.floor(milliseconds / 1000)) + (milliseconds % 1000 || '')
}

/** The clock of a level. */
export const clockText = (seconds: number) => written(seconds || 0)
