import { expect, test, vi } from 'vitest'
import { h } from 'vue'
import { runPage } from '@/testing/runPage'
import QuestionDialog from './QuestionDialog.vue'

vi.mock('../ServerText.vue', () => Promise.reject(new Error('No network')))

test('without a network a question can still be read and answered', async () => {
  const answer = vi.fn()
  const asked = { text: '<b>还有2道题</b><br>确定要提交吗？', yes: '确定', no: '取消', by: undefined, answer }
  const { screen, leave } = runPage(
    () => ({}),
    undefined,
    'pages/test',
    () => h(QuestionDialog, { asked }),
  )
  await new Promise(later => setTimeout(later, 10))
  expect(screen.querySelector('.dialog-text')?.textContent).toBe('还有2道题\n确定要提交吗？')
  screen.querySelector<HTMLElement>('.dialog-buttons button')?.click()
  expect(answer).toHaveBeenCalledExactlyOnceWith(false)
  leave()
})
