import { templateDialog } from '@/common-components/dialogs/promiseDialogs'

/** The title above most questions to the pupil. */
export const REMINDER = '<img src="images/errorCorrection/introduce/icon_prompt_normal.svg" alt=""> 温馨提示'

export const { ask } = templateDialog
