import { h } from 'vue'
import type { PageTable } from '@/core/navigator'

interface Missing {
  title: string
  /** What the pupil can't do here yet, and who helps until then. */
  text: string
}

/** Stands in a room's table for a page that this version doesn't have yet. */
export const notYet =
  (missing: Missing): PageTable[string] =>
  async () => {
    const { default: NotYetPage } = await import('./NotYetPage.vue')
    return { default: () => h(NotYetPage, missing) }
  }
