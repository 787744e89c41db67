import { expect, test, vi } from 'vitest'
import { h } from 'vue'
import { ignoresTaps } from '@/core/doubleTap'
import { runPage } from '@/testing/runPage'
import ActionSheet from './ActionSheet.vue'

test('a tap tells which choice it was; one beside the sheet cancels', async () => {
  const onChoose = vi.fn()
  const onCancel = vi.fn()
  const sheet = () => h(ActionSheet, { choices: ['拍照片', '从相册选择'], onChoose, onCancel })
  const { screen, leave } = runPage(() => ({}), undefined, 'pages/test', sheet)
  document.body.append(screen)
  const [, album, cancel] = screen.querySelectorAll('button')

  album.click()
  expect(onChoose).toHaveBeenCalledExactlyOnceWith(1)
  expect(onCancel).not.toHaveBeenCalled()
  cancel.click()
  await new Promise(later => setTimeout(later))
  const cover = screen.querySelector<HTMLElement>('.sheet-cover')
  // The second half of the double tap that has opened the sheet.
  cover?.click()
  expect(onCancel).toHaveBeenCalledTimes(1)
  ignoresTaps.value = false
  await new Promise(later => setTimeout(later))
  cover?.click()
  expect(onCancel).toHaveBeenCalledTimes(2)
  leave()
})
