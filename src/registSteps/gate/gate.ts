import { root, type User } from '@/core/appState'
import { globalNavigator } from '@/core/navigator'

/** Handed on by the pages between login and home. The pupil counts as signed in only after the last of them. */
export interface GateData {
  /** Of the login that led here. */
  oldPassword: string
  user: User
}

/** Opens home when the pupil has done, or skipped, all that these pages ask for. */
export function passGate(user: User | undefined) {
  root.user = user ?? null
  return globalNavigator.resetToPage('pages/home')
}
