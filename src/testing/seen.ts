import { expect, vi } from 'vitest'
import { question } from '@/common-components/dialogs/asking'
import { globalNavigator } from '@/core/navigator'
import { notices } from '@/core/notices'

/** The open pages, the lowest first. */
export const paths = () => globalNavigator.pages.map(({ path }) => path)

/** What the alerts say that nobody has closed yet. */
export const texts = () => notices.alerts.map(({ text }) => text)

/** Waits for a question with this button, and taps on it. */
export async function press(button: string) {
  await vi.waitFor(() => expect([question.value?.yes, question.value?.no]).toContain(button))
  question.value?.answer(question.value.yes === button)
}
