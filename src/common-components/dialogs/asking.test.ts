import { expect, test, vi } from 'vitest'
import { globalNavigator, type Page, registerPages } from '@/core/navigator'
import { ask, question } from './asking'

test('a new question takes the place of the last, which stays without an answer', async () => {
  const first = ask({ text: '一', yes: '确定' })
  const second = ask({ text: '二', yes: '确定' })
  expect([await first, question.value?.text]).toEqual([undefined, '二'])
  question.value?.answer(true)
  expect([await second, question.value]).toEqual([true, undefined])
})

test('a question waits while another page covers the one that asked, and goes with it', async () => {
  registerPages({ 'pages/any': async () => ({ default: {} }) })
  const push = async () => {
    const { length } = globalNavigator.pages
    globalNavigator.pushPage('pages/any')
    await vi.waitFor(() => expect(globalNavigator.pages).toHaveLength(length + 1))
  }
  await push()
  await push()
  ask({ text: '一', yes: '确定' })
  await push()
  expect(question.value).toBeUndefined()
  globalNavigator.popPage()
  expect(question.value?.text).toBe('一')
  globalNavigator.popPage()
  expect(question.value).toBeUndefined()
})

test('whoever asks after a wait does not ask above another page', async () => {
  const stack = globalNavigator.pages as Page[]
  const [below, above] = [{ id: -1 }, { id: -2 }] as Page[]
  stack.push(below, above)
  const first = ask({ text: '一', yes: '确定' })
  ask({ text: '二', yes: '确定' }, below)
  expect(question.value?.text).toBe('一')
  question.value?.answer(true)
  expect([await first, question.value]).toEqual([true, undefined])
  stack.pop()
  expect(question.value?.text).toBe('二')
  stack.pop()
})
