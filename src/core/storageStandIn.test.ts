import { expect, test, vi } from 'vitest'

test('a browser that forbids to store anything keeps it until the app ends', async () => {
  vi.stubGlobal('localStorage', undefined)
  await import('./storageStandIn')
  localStorage.setItem('userid', '7')
  localStorage.setItem('subject', '1')
  localStorage.removeItem('subject')
  expect(Object.keys(localStorage)).toEqual(['userid'])
  expect([localStorage.getItem('userid'), localStorage.getItem('subject')]).toEqual(['7', null])
  vi.unstubAllGlobals()
})
