import { computed, shallowRef } from 'vue'
import { globalNavigator, type Page } from '@/core/navigator'
import { notices } from '@/core/notices'
import { type GuideFlag, readGuideFlags, setGuideFlags } from './guideFlags'

/** One control that is explained at its first use. */
export interface GuideStep {
  flag: GuideFlag
  /** The control in question: its `data-guide`. */
  target: string
  /** One short sentence. */
  text: string
  /** The finger has to move sideways on it: a hand shows how. */
  swipe?: boolean
}

export interface Guide extends GuideStep {
  page: Page | undefined
  control: Element
  /** Closes the guide. With false the remaining steps are left for another time. */
  leave: (goesOn: boolean) => void
}

const asked = shallowRef<Guide>()

/** The open guide. It is hidden while another page covers its own. */
export const guide = computed(() => (asked.value?.page === globalNavigator.topPage ? asked.value : undefined))

const LOOKS = 40
const BETWEEN_LOOKS = 50

/** False on covered pages, and on the slides of a carousel that are not active. */
export function isOnScreen(control: Element) {
  const { width, left } = control.getBoundingClientRect()
  const middle = left + width / 2
  return width > 0 && middle > 0 && middle < innerWidth && !control.closest('[inert]')
}

/** While a dialog is open, only the controls in it can be explained. */
function isBelowDialog(control: Element) {
  const dialogs = [...document.querySelectorAll('[aria-modal="true"]:not(.guide)')]
  const open = dialogs.findLast(dialog => !dialog.closest('[inert]'))
  return open !== undefined && !open.contains(control)
}

const findControl = (target: string) =>
  [...document.querySelectorAll(`[data-guide="${target}"]`)].find(
    control => isOnScreen(control) && !isBelowDialog(control),
  )

/** Resolves to false when the pupil ends the guides by the back button. */
async function show(step: GuideStep, control: Element) {
  setGuideFlags({ [step.flag]: true })
  const goesOn = await new Promise<boolean>(leave => {
    asked.value = { ...step, control, leave, page: globalNavigator.topPage }
  })
  asked.value = undefined
  return goesOn
}

/**
 * Shows the steps that the pupil hasn't seen yet, one after the other: a tap goes on, the back button ends them. A step
 * whose control is missing is left for another time.
 */
export async function showGuides(...steps: GuideStep[]) {
  const page = globalNavigator.topPage
  const unseen = () => steps.filter(({ flag }) => !readGuideFlags()[flag])
  const next = () => unseen().find(({ target }) => findControl(target))
  const isReady = () => page?.inPlace && !notices.loading && !guide.value && next()

  // The page may still be sliding in, or loading its content.
  for (let look = 0; !isReady(); look++) {
    if (look === LOOKS || !unseen().length) return
    await new Promise(wait => setTimeout(wait, BETWEEN_LOOKS))
  }
  for (let step = next(); step; step = next()) {
    if (!(await show(step, findControl(step.target) as Element))) return
  }
}
