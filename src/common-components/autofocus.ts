import type { TemplateRef } from 'vue'
import { isAtPage } from '@/core/focus'
import { usePage } from '@/core/page'

const ONCE_IN_PLACE = 1000

/** Focuses the field once the page has slid in, unless another control has the focus by then. */
export function useAutofocus(field: TemplateRef<{ focus: () => void }>) {
  usePage().after(ONCE_IN_PLACE, () => {
    if (isAtPage(document.activeElement)) field.value?.focus()
  })
}
