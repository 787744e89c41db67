import type { TemplateRef } from 'vue'
import { isAtPage } from '@/core/focus'
import { usePage } from '@/core/page'

const ONCE_IN_PLACE = 1000

/** Lets the pupil type at once, unless a finger was quicker. */
export function useAutofocus(field: TemplateRef<{ focus: () => void }>) {
  usePage().after(ONCE_IN_PLACE, () => {
    if (isAtPage(document.activeElement)) field.value?.focus()
  })
}
