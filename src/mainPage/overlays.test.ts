import { beforeEach, expect, test, vi } from 'vitest'
import { guide, showGuides } from '@/common-components/guides/guides'
import { standControls } from '@/testing/controls'
import { overlayRow } from './overlays'

beforeEach(() => {
  vi.useFakeTimers()
  return () => vi.useRealTimers()
})

test('a dialog of home and a guide never stand above each other', async () => {
  const overlays = overlayRow()
  overlays.begin()
  standControls('count')
  showGuides({ flag: 'myZoneCount', target: 'count', text: '' })
  await vi.advanceTimersByTimeAsync(0)
  overlays.open('checkIn')
  expect(overlays.shown.value).toBeUndefined()
  guide.value?.leave(true)
  await vi.advanceTimersByTimeAsync(0)
  expect(overlays.shown.value).toBe('checkIn')

  document.body.insertAdjacentHTML('beforeend', '<div aria-modal="true"></div>')
  showGuides({ flag: 'myZoneSetting', target: 'count', text: '' })
  await vi.advanceTimersByTimeAsync(1000)
  expect(guide.value).toBeUndefined()
  document.querySelector('[aria-modal]')?.remove()
  await vi.advanceTimersByTimeAsync(100)
  expect(guide.value).toMatchObject({ flag: 'myZoneSetting' })
  guide.value?.leave(true)
})
