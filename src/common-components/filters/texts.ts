import type { ClassRecord } from '@/core/appState'
import { isEmpty } from '@/core/util'

/** A class whose pupils are of several grades has none. */
export const classTitle = ({ grade, className }: { grade?: string; className: string }) =>
  `${grade ? `${grade}级` : ''}${className}`

export function sessionNameFilter(classId: number | string, classList: ClassRecord[] | undefined) {
  const found = classList?.find(one => String(one.globalSessionId) === String(classId))
  return found ? classTitle(found) : ''
}

export function titleTooLongFilter(title: string | null | undefined) {
  if (isEmpty(title)) return ''
  return window.innerWidth < 1024 && title.length > 10 ? shorten(title, 8) : title
}

export function shorten(text: string, most: number) {
  // By whole characters: an emoji or a rare character has a length of 2.
  const characters = [...text]
  return characters.length > most ? `${characters.slice(0, most).join('')}...` : text
}

export function unitStatusIdFilter<T>(statusId: T) {
  return isEmpty(statusId) ? 0 : statusId
}

export function null2zero(text: string | null | undefined) {
  return text ? text.replace(/null/gi, '0') : ''
}

/** The letter of an option by its place; none after "Z". */
export const letterOf = (index: number) => 'ABCDEFGHIJKLMNOPQRSTUVWXYZ'.charAt(index)
