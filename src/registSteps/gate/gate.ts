import { root, type User } from '@/core/appState'
import { globalNavigator } from '@/core/navigator'

/** What the gate and the pages behind it hand on: nobody counts as signed in before all of them are passed. */
export interface GateData {
  /** Of the login that led here. */
  oldPassword: string
  user: User
}

/** Opens home for a pupil who has passed, or put off, all that the gate asks for. */
export function passGate(user: User | undefined) {
  root.user = user ?? null
  return globalNavigator.resetToPage('pages/home')
}
