import type { WorkbookChoice } from '@/common-components/homework/playListSubjectService'
import { root } from '@/core/appState'
import { keep } from '@/core/storedRecord'

/** Where the device keeps each member. A choice goes from the class over the subject to the textbook. */
const KEYS = {
  globalSessionId: 'practiceSelectClass',
  subjectId: 'practiceSelectSubject',
  textbookId: 'practiceSelectBook',
}

export type Member = keyof WorkbookChoice
export const MEMBERS = Object.keys(KEYS) as Member[]

export const NOTHING: WorkbookChoice = { globalSessionId: 0, subjectId: 0, textbookId: 0 }

export const isWhole = (choice: Partial<WorkbookChoice> | null): choice is WorkbookChoice =>
  MEMBERS.every(member => choice?.[member])

export function storeChoice(choice: WorkbookChoice) {
  for (const member of MEMBERS) keep(KEYS[member], String(choice[member]))
}

/** Nothing where another pupil has left a choice, or only a part of one is left. */
export function storedChoice() {
  const choice = { ...NOTHING }
  for (const member of MEMBERS) choice[member] = Number(localStorage.getItem(KEYS[member]))
  const isOwn = root.user?.classList.some(({ globalSessionId }) => globalSessionId === choice.globalSessionId)
  return isOwn && isWhole(choice) ? choice : NOTHING
}
