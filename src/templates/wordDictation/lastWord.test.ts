import { expect, test, vi } from 'vitest'
import { h } from 'vue'
import { question } from '@/common-components/dialogs/asking'
import { globalNavigator } from '@/core/navigator'
import { openHomework } from '@/testing/openHomework'
import { usePlatform } from '@/testing/platform'
import { setAnswer } from '../player/answers'
import { useSubmitting } from '../player/submitting'

const platform = usePlatform()

/** A dictation whose last word has just been heard: nobody has left it yet. */
async function hearLastWord() {
  let submit = async () => {}
  const sheet = {
    setup() {
      ;({ submit } = useSubmitting())
      return () => null
    },
  }
  const test = await openHomework(platform, 'Unit 6 音标听写', { homeworkType: 'OCR' }, () => h(sheet))
  const { player } = test
  const place = player.dealData.QuestionGroups.length - 1
  player.moves.changeIndexInArticle(place, 0)
  const group = player.dealData.QuestionGroups[place]
  const answers = player.submitGroupOf(group)
  if (answers) setAnswer({ IsQuestionCorrect: 0 }, answers.Questions[0], { correct: true })
  const sitting = platform.state.sittings.get(String(player.item.sessionUserTrackingId))
  return { ...test, submit, sitting }
}

test.each(['hands in', 'has run out of time'])('a pupil who %s keeps the last word', async how => {
  vi.spyOn(globalNavigator, 'replace').mockResolvedValue(null)
  const { player, sitting, submit, end } = await hearLastWord()
  const done = how === 'hands in' ? submit() : player.timer.over()
  await vi.waitFor(() => expect(question.value).toBeDefined())
  question.value?.answer(true)
  await done
  expect(sitting?.saved?.QuestionCategorys[0].QuestionGroups.at(-1)?.Questions[0].IsQuestionCorrect).toBe(1)
  // A later save would open the words again.
  await player.exits.goToBackground()
  expect(sitting?.statusId).toBe(4)
  end()
})
