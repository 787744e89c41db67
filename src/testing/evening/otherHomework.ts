import { textsOf } from './judge'
import type { Device, Stage } from './stage'

/** The options of its first question. */
const OPTIONS = 4

/**
 * Chooses the next option in the other homework that is open on this device. Only one device ever does so: its last answer
 * has to arrive whatever happens. Tells whether anything was chosen.
 */
export function answerOther(stage: Stage, device: Device) {
  const { app, index } = device
  const { text = '' } = stage.otherAnswer ?? {}
  if (!app?.test || (stage.otherAnswer?.device ?? index) !== index) return false
  const { test } = app
  const group = test.activeGroup()
  const [answer] = test.submitGroupOf(group)?.Questions ?? []
  const option = 1 + (Number(text) % OPTIONS)
  app.setAnswer(app.questionsOf(group)[0], answer, { correct: false, UserResponse: [option] })
  stage.otherAnswer = {
    device: index,
    name: String(answer.QuestionId),
    text: textsOf(test.submitData)[answer.QuestionId],
  }
  stage.say(`  chooses ${option} there`)
  return true
}
