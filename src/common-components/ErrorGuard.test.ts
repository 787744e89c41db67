import { expect, test, vi } from 'vitest'
import { createApp, h, nextTick, ref } from 'vue'
import ErrorGuard from './ErrorGuard.vue'

test('what cannot be drawn says so until it can; what fails after a tap stays', async () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const record = ref<{ name: string } | null>({ name: '小波' })
  const tap = () => {
    throw new Error('tapped')
  }
  const Content = () => h('button', { class: 'content', onClick: tap }, record.value?.name.slice(0))
  const Page = () => [h(ErrorGuard, { title: '显示不出来' }, () => h(Content)), h('i')]
  const screen = document.createElement('div')
  const app = createApp(Page)
  app.config.errorHandler = () => {}
  app.mount(screen)
  const press = async (button: string) => {
    screen.querySelector<HTMLElement>(button)?.click()
    await nextTick()
  }

  await press('.content')
  expect(screen.textContent).toBe('小波')
  record.value = {} as never
  await vi.waitFor(() => expect(screen.textContent).toBe('显示不出来重试'))
  expect(screen.querySelector('i')).not.toBeNull()
  await press('.button')
  expect(screen.textContent).toBe('显示不出来重试')
  expect(logged).toHaveBeenCalledTimes(2)

  record.value = { name: '小雨' }
  await press('.button')
  expect(screen.textContent).toBe('小雨')
})
