import type { WorkbookChoice } from '@/common-components/homework/playListSubjectService'
import { root } from '@/core/appState'
import { keep } from '@/core/storedRecord'

/** The storage key of each member, in the order in which the pupil chooses. */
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

/** Empty when another pupil has left the choice, or when a part of it is missing. */
export function storedChoice() {
  const choice = { ...NOTHING }
  for (const member of MEMBERS) choice[member] = Number(localStorage.getItem(KEYS[member]))
  const isOwn = root.user?.classList.some(({ globalSessionId }) => globalSessionId === choice.globalSessionId)
  return isOwn && isWhole(choice) ? choice : NOTHING
}
