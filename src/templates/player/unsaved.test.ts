import { afterEach, expect, test } from 'vitest'
import { root, type User } from '@/core/appState'
import { type OpenTest, openHomework } from '@/testing/openHomework'
import { usePlatform } from '@/testing/platform'
import { setAnswer } from './answers'

const platform = usePlatform()
const TEST = 'Unit 6 单项选择'

const answerOf = (player: OpenTest) => player.submitGroupOf(player.activeGroup())?.Questions[0]
function choose(player: OpenTest, SortOrder: number) {
  const { Question } = player.activeGroup()
  const answer = answerOf(player)
  if (Question && answer) setAnswer(Question, answer, { UserResponse: [SortOrder], correct: true })
}

afterEach(() => {
  root.user = null
})

test.each([
  ['is there again', 0, 3],
  ['gives way to what another device has sent since', 4, 4],
])('a changed answer that never arrived %s after the app has ended', async (_, elsewhere, expected) => {
  root.user = { ubuserId: 11 } as User
  const first = await openHomework(platform, TEST)
  choose(first.player, 2)
  await first.player.saveSubmitData(0)
  choose(first.player, 3)
  // After a refusal nothing but the device's store remembers the answer, as after a new start.
  platform.fail('saveTheAssessmentHomework', 404)
  await expect(first.player.saveSubmitData(0)).rejects.toBeDefined()
  first.end()

  const stored = Object.entries(localStorage).filter(([key]) => key.startsWith('unsaved'))
  if (elsewhere) {
    for (const [key] of stored) localStorage.removeItem(key)
    const tablet = await openHomework(platform, TEST)
    choose(tablet.player, elsewhere)
    await tablet.player.saveSubmitData(0)
    tablet.end()
    for (const [key, text] of stored) localStorage.setItem(key, text)
  }

  const { player, end } = await openHomework(platform, TEST)
  expect(answerOf(player)?.UserResponse).toEqual([expected])
  await player.savesSettled()
  expect(Object.keys(localStorage).filter(key => key.startsWith('unsaved'))).toEqual([])
  end()
})
