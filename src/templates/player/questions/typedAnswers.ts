import type { Component } from 'vue'
import { answerText, userInputAnswerFilter } from '../../filters'
import type { Option, Question } from '../records'
import BlankInput from './BlankInput.vue'
import type { Group } from './useGroup'

/** How the typed answers of a subject are taken, judged and shown. */
export interface TypedAnswers {
  /** The field of a blank. It is given `BlankProps` and emits `type` with every change. */
  field(option?: Option): Component
  /** Whether each blank is right, one for each option. The stored mark, the colours and the review all ask it. */
  judge(texts: string[], question: Question): boolean[]
  /** An answer, the pupil's or a right one, as markup. */
  markup(text: string, option?: Option): string
  /** The accepted forms that a review names. */
  forms(option: Option): string[]
}

export interface BlankProps {
  group: Group
  /** What belongs into the blank. */
  option?: Option
  answer: string
  isRight: boolean
  /** The answers are being checked. */
  busy: boolean
  /** Stands before the field: a number, or a number and the first letter of the word. */
  label?: string
  /** The narrowest and the widest field. */
  widths?: [number, number]
  inputId?: string
}

/** Words are typed into a plain field and compared as texts. */
export const words: TypedAnswers = {
  field: () => BlankInput,
  judge: (texts, { Options }) => Options.map((option, blank) => userInputAnswerFilter(texts[blank], option)),
  markup: text => answerText(text).replace(/[&<]/g, sign => `&#${sign.charCodeAt(0)};`),
  forms: ({ OptionText }) => OptionText,
}
