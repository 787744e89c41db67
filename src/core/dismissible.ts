import { onClickOutside } from '@vueuse/core'
import type { TemplateRef } from 'vue'
import { ignoresTaps } from './doubleTap'
import { useFocusTrap } from './focus'
import { usePage } from './page'

/** A tap there answers the app, not the panel below. */
const ABOVE = ['[role="alertdialog"]', '.guide']

/**
 * For what opens above its page: a tap beside it and the back button close it, the second half of the double tap
 * that opened it doesn't. `own` names what belongs to it and stands outside.
 */
export function useDismissible(element: TemplateRef<HTMLElement>, close: () => void, own: string[] = []) {
  usePage().onBackButton(close)
  onClickOutside(element, () => ignoresTaps.value || close(), { ignore: [...ABOVE, ...own] })
  useFocusTrap(element)
}
