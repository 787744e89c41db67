import { expect, onTestFinished, test, vi } from 'vitest'
import { h, nextTick } from 'vue'
import { openHomework } from '@/testing/openHomework'
import { usePlatform } from '@/testing/platform'
import type { SubmitGroup } from '../records'
import SingleQuestion from './SingleQuestion.vue'

const platform = usePlatform()

/** The first question of a sample test, alone on its page. */
async function openQuestion(title: string, drawn: string) {
  const { player, screen, end } = await openHomework(platform, title, {}, test => {
    const [article] = test.dealData.QuestionGroups
    return h(SingleQuestion, {
      article,
      currentSubmit: test.submitGroupOf(article) as SubmitGroup,
      indexArticle: 0,
    })
  })
  onTestFinished(end)
  await vi.waitFor(() => expect(screen.querySelector(drawn)).not.toBeNull())
  const [answer] = player.submitGroupOf(player.dealData.QuestionGroups[0])?.Questions ?? []
  return { answer, all: <T extends HTMLElement>() => [...screen.querySelectorAll<T>(drawn)] }
}

test('an answer with several right options is right once all of them are among the chosen', async () => {
  const { answer, all } = await openQuestion('Unit 6 多项选择', '.option')
  const marks = []
  for (const tapped of [5, 1, 3, 2, 1]) {
    all()[tapped - 1].click()
    await nextTick()
    marks.push([answer.UserResponse.join(), answer.IsQuestionCorrect])
  }
  expect(marks).toEqual([
    ['5', 0],
    ['5,1', 0],
    ['5,1,3', 1],
    ['5,1,3,2', 1],
    ['5,3,2', 0],
  ])
})

test.each<[texts: string[], mark: number]>([
  [['libraries', 'bigger'], 1],
  [['libraries', ''], 0],
  [['', 'bigger'], 0],
  [['bigger', 'libraries'], 0],
])('blanks filled with %j get the mark %i', async (texts, mark) => {
  const { answer, all } = await openQuestion('Unit 6 词汇运用', 'input')
  for (const [blank, text] of texts.entries()) {
    const field = all<HTMLInputElement>()[blank]
    field.value = text
    field.dispatchEvent(new Event('input'))
    await nextTick()
  }
  expect(answer).toMatchObject({ BlankAnswers: texts, IsQuestionCorrect: mark })
})
