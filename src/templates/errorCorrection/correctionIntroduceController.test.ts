import { expect, test, vi } from 'vitest'
import { templateDialog } from '@/common-components/dialogs/promiseDialogs'
import { readRecord } from '@/core/storedRecord'
import { runPage } from '@/testing/runPage'
import { correctionIntroduceController } from './correctionIntroduceController'

test.each([
  ['the cross', templateDialog.clickBtnClose, false],
  ['the back button', templateDialog.pressBack, false],
  ['a no', templateDialog.clickBtnCancel, false],
  ['a yes', templateDialog.clickBtnSure, true],
])('after %s the introduction is skipped from now on: %s', async (_, answer, isSkipped) => {
  const { events, leave } = runPage(correctionIntroduceController, { emendTypeCode: 'ERROR_QUESTIONS' })
  events.isSkipped = true
  events.skipStepClick()
  await vi.waitFor(() => expect(templateDialog.state.visible).toBe(true))
  answer()
  await vi.waitFor(() => expect([templateDialog.state.visible, events.isSkipped]).toEqual([false, isSkipped]))
  expect(readRecord('skipEmendIntroduceStatus')).toMatchObject({
    errorQuestions: isSkipped ? 'needSkip' : 'noSkip',
  })
  leave()
})
