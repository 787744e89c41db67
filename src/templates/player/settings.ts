import type { Component } from 'vue'
import type { LaunchItem } from '@/common-components/homework/launchItem'
import type { TestModel } from './builders'
import { type TypedAnswers, words } from './questions/typedAnswers'
import type { DisplayGroup } from './records'

/** What one subject's player does differently from the others. What is left out, it does as most do. */
export interface PlayerSettings {
  /** Shows a group of questions. Nothing for kinds that the subject doesn't know: their page says so. */
  questionComponent(group: DisplayGroup): Component | undefined
  /** How typed answers are taken, judged and shown. */
  typed: TypedAnswers
  texts: {
    /** The time is over. */
    timeOver: string
    /** The server does not let the pupil in. */
    refused: string
  }
  /** The test closes when the app goes to the background. */
  closesInBackground: boolean
  /** Its tests are made of other groups than questions, articles and media. */
  model?: TestModel
  /** Nobody can swipe to another group: only the questions themselves lead on. */
  isLocked?(item: LaunchItem): boolean
  /** First-use guides explain its pages. */
  hasGuides?: boolean
  /** Nothing is answered here: questions are looked at again, and their answers show when the pupil asks. */
  isReadOnly?: boolean
  /** The server wants back what a test was loaded with: its marks, its photographs, the former answers. */
  returnsLoaded?: boolean
}

/** What a subject needs beside its components, unless it has ways of its own. */
export const common: Omit<PlayerSettings, 'questionComponent'> = {
  typed: words,
  texts: {
    timeOver: '时间到了<br>下次要做快一点哟！！',
    refused: '您没有权限，请联系客服',
  },
  closesInBackground: true,
  hasGuides: true,
}
