import { reactive } from 'vue'
import type { PageLife } from '@/core/page'

interface Choice {
  label: string
  press?: () => void
}

interface Question {
  text: string
  /** The part of the text that matters, at its end. */
  name?: string
  /** From left to right; the last one is the next step. */
  choices: Choice[]
}

const BRIEFLY = 1000

/** What a page asks and tells above itself; PageNotices draws it. Server texts stand there as plain text. */
export function pageNotices(page: PageLife) {
  const notices = reactive({
    question: null as Question | null,
    toast: null as { text: string; icon: 'warning' | 'success' } | null,

    ask(text: string, choices: Choice[], name?: string) {
      notices.question = { text, name, choices }
    },

    tell: (text: string) => notices.ask(text, [{ label: '好' }]),

    choose({ press }: Choice) {
      notices.question = null
      press?.()
    },

    /** Goes by itself; `then` follows. */
    flash(text: string, icon: 'warning' | 'success', then?: () => void) {
      notices.toast = { text, icon }
      page.after(BRIEFLY, () => {
        notices.toast = null
        then?.()
      })
    },
  })
  return notices
}

export type PageNotices = ReturnType<typeof pageNotices>
