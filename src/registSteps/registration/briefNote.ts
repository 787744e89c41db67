import { shallowRef } from 'vue'
import type { PageLife } from '@/core/page'

const BRIEFLY = 1000

/** A word and a picture that go by themselves; BriefNote draws them. */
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
