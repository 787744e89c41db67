import { shallowRef } from 'vue'
import type { PageLife } from '@/core/page'

const BRIEFLY = 1000

/** A short message with an icon that disappears by itself; BriefNote.vue shows it. */
export function briefNote(page: PageLife) {
  const note = shallowRef<{ text: string; icon: 'warning' | 'success' }>()

  function flash(text: string, icon: 'warning' | 'success', then?: () => void) {
    note.value = { text, icon }
    page.after(BRIEFLY, () => {
      note.value = undefined
      then?.()
    })
  }
  return { note, flash }
}
