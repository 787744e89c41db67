import { computed, reactive, ref } from 'vue'
import { notices, versionDialog } from '@/core/notices'

type Overlay = 'classChoice' | 'globalDialog' | 'checkIn' | 'wechatFamily'

/** What home asks and tells by itself stands in a row: the pupil sees one thing at a time. */
export function overlayRow() {
  const row = reactive<Overlay[]>([])
  const hasBegun = ref(false)

  return {
    /** Nothing while the app has a word of its own above the page. */
    shown: computed(() =>
      hasBegun.value && !versionDialog.visible && !notices.alerts.length ? row[0] : undefined,
    ),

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
