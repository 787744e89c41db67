import { onClickOutside } from '@vueuse/core'
import type { TemplateRef } from 'vue'
import { ignoresTaps } from './doubleTap'
import { useFocusTrap } from './focus'
import { usePage } from './page'

/** A tap on an alert or a guide does not close the panel below it. */
const ABOVE = ['[role="alertdialog"]', '.guide']

/**
 * For dialogs and panels: a tap outside and the back button close them, but not the second half of the double tap that
 * opened them. `own` selects elements outside that belong to them.
 */
export function useDismissible(element: TemplateRef<HTMLElement>, close: () => void, own: string[] = []) {
  usePage().onBackButton(close)
  onClickOutside(element, () => ignoresTaps.value || close(), { ignore: [...ABOVE, ...own] })
  useFocusTrap(element)
}
