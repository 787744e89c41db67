import { expect, onTestFinished, test, vi } from 'vitest'
import { h, reactive } from 'vue'
import { usePlatform } from '@/testing/platform'
import { runPage } from '@/testing/runPage'
import ReadingSheet from './ReadingSheet.vue'

const platform = usePlatform()

test.each([
  [1, false],
  [0, true],
  [undefined, true],
])('the kind that was practised last, now with %s wrong texts: disabled %j', async (count, isDisabled) => {
  platform.signIn()
  platform.fail('getArticleCount', 201, { body: [{ questionTypeId: 5, count }] })
  const chosen = reactive({ modelValue: 5 })
  const sheet = () =>
    h(ReadingSheet, {
      subjectId: 1,
      ...chosen,
      'onUpdate:modelValue': (kind: number) => {
        chosen.modelValue = kind
      },
    })
  const { screen, leave } = runPage(() => {}, undefined, undefined, sheet)
  onTestFinished(leave)
  await vi.waitFor(() => expect(screen.querySelector('.chip')).not.toBeNull())
  expect(screen.textContent).toContain(`(${count ?? 0} 篇)`)
  const [kind, enter] = screen.querySelectorAll<HTMLButtonElement>('.chip, .practice-sheet > .button')
  expect([kind.disabled, enter.disabled]).toEqual([isDisabled, isDisabled])
})
