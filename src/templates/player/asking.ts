import { templateDialog } from '@/common-components/promiseDialogs'

/** The title above most questions to the pupil. */
export const REMINDER = '<img src="images/errorCorrection/introduce/icon_prompt_normal.svg" alt=""> 温馨提示'

/** Tells whether the pupil confirmed. By then the question has gone; its close cross leaves it unanswered. */
export async function ask(...question: Parameters<typeof templateDialog.show>) {
  const isConfirmed = await templateDialog.show(...question).then(
    () => true,
    () => false,
  )
  await templateDialog.hide()
  return isConfirmed
}
