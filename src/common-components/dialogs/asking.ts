import { computed, shallowReactive } from 'vue'
import { globalNavigator, type Page } from '@/core/navigator'

/** The title above most questions. */
export const REMINDER = '<img src="images/errorCorrection/introduce/icon_prompt_normal.svg" alt=""> 温馨提示'

/** Texts may hold markup; what is harmless of it is drawn. */
export interface Question {
  title?: string
  text: string
  /** What matters most, in large letters below the text. */
  name?: string
  yes: string
  /** Without it there is only the button `yes`. */
  no?: string
  /** Only the buttons answer: there is no close button. */
  isPressing?: boolean
  /** Going back also closes the page below. */
  leavesPage?: boolean
}

/** Undefined: the pupil has closed the question without an answer. */
type Reply = boolean | undefined

interface Asked extends Question {
  by: Page | undefined
  answer: (reply?: Reply) => void
}

/** One question for each page at a time. */
const asked = shallowReactive(new Map<Page | undefined, Asked>())

/** The open question. It is hidden while another page covers the one that asked, and gone once that one is closed. */
export const question = computed(() => asked.get(globalNavigator.topPage))

/**
 * A new question replaces the page's last one, which resolves to undefined. After an `await` name the page in `by`: the
 * pupil may look at another one by then.
 */
export const ask = (texts: Question, by = globalNavigator.topPage) =>
  new Promise<Reply>(resolve => {
    asked.get(by)?.answer()
    const mine: Asked = {
      ...texts,
      by,
      answer(reply) {
        if (asked.get(by) === mine) asked.delete(by)
        resolve(reply)
      },
    }
    asked.set(by, mine)
  })
