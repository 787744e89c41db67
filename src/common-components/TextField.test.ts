import { expect, test, vi } from 'vitest'
import { createApp, h, ref } from 'vue'
import TextField from './TextField.vue'

test('emptied by its button, the field tells its page as if the text had been deleted by hand', () => {
  const name = ref('张欣怡')
  const heard = vi.fn(() => name.value)
  const box = document.createElement('div')
  const app = createApp(() =>
    h(TextField, {
      label: '姓名',
      modelValue: name.value,
      'onUpdate:modelValue': (text?: string) => {
        name.value = text ?? ''
      },
      onInput: heard,
    }),
  )
  app.mount(box)
  box.querySelector('button')?.click()
  expect(heard).toHaveReturnedWith('')
  app.unmount()
})
