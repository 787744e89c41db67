import { computed, shallowRef } from 'vue'
import { globalNavigator, type Page } from '@/core/navigator'
import { notices } from '@/core/notices'
import { type GuideFlag, readGuideFlags, setGuideFlags } from './guideFlags'

/** One thing that a pupil is told when meeting it for the first time. */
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
  /** With false the steps behind it wait for another time. */
  leave: (goesOn: boolean) => void
}

const asked = shallowRef<Guide>()

/** The guide on the screen. It waits while another page covers the one that it speaks of. */
export const guide = computed(() => (asked.value?.page === globalNavigator.topPage ? asked.value : undefined))

const LOOKS = 40
const BETWEEN_LOOKS = 50

/** Not so on pages that are covered, and beside the one on the screen in a carousel. */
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

/** Resolves with false when the pupil has had enough. */
async function show(step: GuideStep, control: Element) {
  setGuideFlags({ [step.flag]: true })
  const goesOn = await new Promise<boolean>(leave => {
    asked.value = { ...step, control, leave, page: globalNavigator.topPage }
  })
  asked.value = undefined
  return goesOn
}

/**
 * Leads through those steps that the pupil hasn't seen yet: a tap goes on, the back button ends it. A step
 * whose control isn't there is left for another time.
 */
export async function showGuides(...steps: GuideStep[]) {
  const page = globalNavigator.topPage
  const unseen = () => steps.filter(({ flag }) => !readGuideFlags()[flag])
  const next = () => unseen().find(({ target }) => findControl(target))
  const isReady = () => page?.inPlace && !notices.loading && !guide.value && next()

  // The page may still be on its way in, and its content may come a moment later.
  for (let look = 0; !isReady(); look++) {
    if (look === LOOKS || !unseen().length) return
    await new Promise(wait => setTimeout(wait, BETWEEN_LOOKS))
  }
  for (let step = next(); step; step = next()) {
    if (!(await show(step, findControl(step.target) as Element))) return
  }
}
