import { expect, test, vi } from 'vitest'
import { createApp } from 'vue'
import PageToolbar from './PageToolbar.vue'

test('a double tap takes the list to its top, on the back button it does not', async () => {
  const list = document.createElement('div')
  const box = document.createElement('div')
  const app = createApp(PageToolbar, { title: '练习册', list })
  app.mount(box)
  list.scrollTop = 900

  const doubleTap = (name: string) =>
    box.querySelector(name)?.dispatchEvent(new MouseEvent('dblclick', { bubbles: true }))
  doubleTap('button')
  await new Promise(resolve => setTimeout(resolve, 50))
  expect(list.scrollTop).toBe(900)
  doubleTap('header')
  await vi.waitFor(() => expect(list.scrollTop).toBe(0))
  app.unmount()
})
