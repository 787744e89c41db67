import { expect, test, vi } from 'vitest'
import { createApp } from 'vue'
import { openLink } from '@/platform/browser'
import { device } from '@/platform/device'
import MessageBody from './MessageBody.vue'

vi.mock('@/platform/browser')

const ADDRESS = 'https://activity.example.test/'

function show() {
  const screen = document.createElement('div')
  createApp(MessageBody, { address: ADDRESS }).mount(screen)
  return screen
}

test('a foreign page stands in a frame without an origin of its own', () => {
  const frame = show().querySelector('iframe')
  expect(frame?.src).toBe(ADDRESS)
  expect(frame?.getAttribute('sandbox')).not.toContain('same-origin')
})

test('on an iPhone it opens above the app, since a frame would reach the plug-ins', () => {
  vi.spyOn(device, 'platform', 'get').mockReturnValue('iOS')
  const screen = show()
  expect(screen.querySelector('iframe')).toBeNull()
  screen.querySelector('button')?.click()
  expect(openLink).toHaveBeenCalledWith(ADDRESS)
})
