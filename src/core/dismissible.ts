import { onClickOutside } from '@vueuse/core'
import type { TemplateRef } from 'vue'
import { ignoresTaps } from './doubleTap'
import { keepFocus } from './keepFocus'
import { usePage } from './page'

/**
 * For what opens above its page: a tap beside it and the back button close it, the second half of the double tap
 * that opened it doesn't. `ignore` names what stands beside it and leaves it open.
 */
export function dismissible(element: TemplateRef<HTMLElement>, close: () => void, ignore: string[] = []) {
  usePage().onBackButton(close)
  onClickOutside(element, () => ignoresTaps.value || close(), { ignore })
  keepFocus(element)
}
