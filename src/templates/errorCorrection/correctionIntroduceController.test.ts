import { expect, test, vi } from 'vitest'
import { question } from '@/common-components/dialogs/asking'
import { readRecord } from '@/core/storedRecord'
import { runPage } from '@/testing/runPage'
import { correctionIntroduceController } from './correctionIntroduceController'

test.each([
  [undefined, false],
  [false, false],
  [true, true],
])('after the answer %s the introduction is skipped from now on: %s', async (answer, isSkipped) => {
  const { events, leave } = runPage(correctionIntroduceController, { emendTypeCode: 'ERROR_QUESTIONS' })
  events.isSkipped = true
  events.skipStepClick()
  await vi.waitFor(() => expect(question.value).toBeDefined())
  question.value?.answer(answer)
  await vi.waitFor(() => expect([question.value, events.isSkipped]).toEqual([undefined, isSkipped]))
  expect(readRecord('skipEmendIntroduceStatus')).toMatchObject({
    errorQuestions: isSkipped ? 'needSkip' : 'noSkip',
  })
  leave()
})
