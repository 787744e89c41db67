import { type Component, type InjectionKey, inject, provide, type ShallowRef, shallowRef } from 'vue'
import type { BlankProps } from '../player/questions/typedAnswers'

/** A blank that the formula keyboard writes into: each key at once. */
export interface OpenBlank {
  props: Readonly<BlankProps>
  type(answer: string): void
}

const openBlankKey: InjectionKey<ShallowRef<OpenBlank | undefined>> = Symbol('openBlank')

/** One keyboard serves all blanks of a test. */
export function provideOpenBlank() {
  const openBlank = shallowRef<OpenBlank>()
  provide(openBlankKey, openBlank)
  return openBlank
}

export const useOpenBlank = () => inject(openBlankKey) as ShallowRef<OpenBlank | undefined>

/** The formula keyboard, once it has been fetched. It is large, and comes with the first formula blank. */
export const FormulaKeyboard = shallowRef<Component>()

export async function loadKeyboard() {
  FormulaKeyboard.value ??= (await import('./FormulaKeyboard.vue')).default
}
