import { type DialogOptions, templateDialog } from '@/common-components/promiseDialogs'

/** The title above most questions to the pupil. */
export const REMINDER = '<img src="images/errorCorrection/introduce/icon_prompt_normal.svg" alt=""> 温馨提示'

/**
 * Tells whether the pupil confirmed; by then the question has gone. The close cross answers nothing, only
 * `notify` hears of it.
 */
export async function ask(question: DialogOptions, notify?: (status: number) => void) {
  const isConfirmed = await templateDialog.show(question, notify).then(
    () => true,
    () => false,
  )
  await templateDialog.hide()
  return isConfirmed
}
