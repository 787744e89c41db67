import { computed, reactive, ref } from 'vue'
import { guide } from '@/common-components/guides/guides'

type Overlay = 'classChoice' | 'globalDialog' | 'checkIn' | 'wechatFamily' | 'question'

/** A queue for the dialogs that home opens by itself: the pupil sees one at a time. */
export function overlayRow() {
  const row = reactive<Overlay[]>([])
  const hasBegun = ref(false)

  return {
    shown: computed(() => (hasBegun.value && !guide.value ? row[0] : undefined)),

    begin() {
      hasBegun.value = true
    },

    open(name: Overlay) {
      if (!row.includes(name)) row.push(name)
    },

    close(name: Overlay) {
      if (row.includes(name)) row.splice(row.indexOf(name), 1)
    },
  }
}

export type OverlayRow = ReturnType<typeof overlayRow>
