import type { ClassRecord } from '@/core/appState'
import { isEmpty } from '@/core/util'

export const SUBJECTS: Record<number, string> = { 1: '英语', 2: '数学', 3: '语文' }

export function subjectChoose<T>(subject: T) {
  if (subject === 1) return '英语'
  return subject === 2 ? '数学' : subject
}

export function sessionNameFilter(classId: number | string, classList: ClassRecord[] | undefined) {
  const found = classList?.find(one => String(one.globalSessionId) === String(classId))
  return found ? `${found.grade}级${found.className}` : ''
}

export function titleTooLongFilter(title: string | null | undefined) {
  if (isEmpty(title)) return ''
  return window.innerWidth < 1024 && title.length > 10 ? `${title.slice(0, 8)}...` : title
}

export const shorten = (text: string, most: number) =>
  text.length > most ? `${text.slice(0, most)}...` : text

export function unitStatusIdFilter<T>(statusId: T) {
  return isEmpty(statusId) ? 0 : statusId
}

export function null2zero(text: string | null | undefined) {
  return text ? text.replace(/null/gi, '0') : ''
}

/** Large counts in ten-thousands, cut to one decimal: 12345 reads 1.2w. */
export function tenthousantToW(count: number | null | undefined) {
  return count && count >= 10000 ? `${(Math.floor(count / 1000) / 10).toFixed(1)}w` : count
}

/** The letter of an option by its place; none after "Z". */
export const letterOf = (index: number) => 'ABCDEFGHIJKLMNOPQRSTUVWXYZ'.charAt(index)
