import { beforeEach, expect, test, vi } from 'vitest'
import { globalNavigator, registerPages } from '@/core/navigator'
import { templateDialog as dialog } from './promiseDialogs'

beforeEach(() => dialog.hide())

test('confirming settles the newest call and leaves the dialog to its caller', async () => {
  const first = vi.fn()
  dialog.show({ dialog_content: '一', dialog_title: '题' }).then(first)
  const second = dialog.show({ dialog_content: '二', cover: true })
  expect(dialog.state.texts).toMatchObject({ dialog_content: '二', dialog_title: '题' })
  dialog.clickBtnSure()
  await second
  expect(first).not.toHaveBeenCalled()
  expect(dialog.state.visible).toBe(true)
  expect([await dialog.hide(), await dialog.hide()]).toEqual([3, 6])
})

test('a call on an open dialog changes no text and hears of it', async () => {
  const notify = vi.fn()
  dialog.show({ dialog_content: '一' })
  const second = dialog.show({ dialog_content: '二' }, notify)
  await Promise.resolve()
  expect(notify).toHaveBeenCalledWith(1)
  expect(dialog.state.texts.dialog_content).toBe('一')
  dialog.clickBtnCancel()
  await expect(second).rejects.toBeUndefined()
})

test('the cross and the back button hide it without an answer', () => {
  const notify = vi.fn()
  const pop = vi.spyOn(globalNavigator, 'popPage').mockImplementation(() => {})
  dialog.show({}, notify)
  dialog.clickBtnClose()
  expect(notify).toHaveBeenCalledWith(5)
  dialog.show({})
  dialog.pressBack()
  expect(pop).not.toHaveBeenCalled()
  dialog.show({ type: 'needPop' })
  dialog.pressBack()
  expect(pop).toHaveBeenCalledOnce()
  expect(dialog.state.visible).toBe(false)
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
  dialog.show({ dialog_content: '一' })
  await push()
  expect(dialog.state.visible).toBe(false)
  globalNavigator.popPage()
  expect(dialog.state.visible).toBe(true)
  globalNavigator.popPage()
  expect(dialog.state.visible).toBe(false)
  dialog.show({ dialog_content: '二' })
  expect(dialog.state.texts.dialog_content).toBe('二')
})
