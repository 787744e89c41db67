import { computed, shallowRef } from 'vue'
import { globalNavigator, type Page } from '@/core/navigator'

/** The title above most questions. */
export const REMINDER = '<img src="images/errorCorrection/introduce/icon_prompt_normal.svg" alt=""> 温馨提示'

/** Texts may hold markup; what is harmless of it is drawn. */
export interface Question {
  title?: string
  text: string
  yes: string
  /** Without it there is nothing to refuse. */
  no?: string
  /** Only the buttons answer: there is no cross. */
  isPressing?: boolean
  /** Going back also closes the page below. */
  leavesPage?: boolean
}

/** Undefined: the pupil has closed the question without an answer. */
export type Reply = boolean | undefined

interface Asked extends Question {
  by: Page | undefined
  answer: (reply?: Reply) => void
}

const asked = shallowRef<Asked>()

/** The question on the screen. It waits while another page covers the one that asked, and goes with it. */
export const question = computed(() =>
  asked.value?.by === globalNavigator.topPage ? asked.value : undefined,
)

/** One question at a time: a new one takes the place of the last, which stays without an answer. */
export const ask = (texts: Question) =>
  new Promise<Reply>(resolve => {
    asked.value?.answer()
    const mine: Asked = {
      ...texts,
      by: globalNavigator.topPage,
      answer(reply) {
        if (asked.value === mine) asked.value = undefined
        resolve(reply)
      },
    }
    asked.value = mine
  })
