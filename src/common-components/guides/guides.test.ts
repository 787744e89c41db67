import { beforeEach, expect, it, vi } from 'vitest'
import { globalNavigator, type Page } from '@/core/navigator'
import { notices } from '@/core/notices'
import { standControls, tapThrough } from '@/testing/controls'
import { readGuideFlags } from './guideFlags'
import { placeGuide } from './guidePlaces'
import { type GuideStep, guide, showGuides } from './guides'

const SUBJECT: GuideStep = { flag: 'errBookSubject', target: 'subject', text: '点这里，换一个学科' }
const BOOKS: GuideStep = { flag: 'errBookBooks', target: 'books', text: '点这里，换一本书' }

beforeEach(() => {
  vi.useFakeTimers()
  return () => vi.useRealTimers()
})

it('leads once through the guides of a page', async () => {
  standControls('subject', 'books')
  showGuides(SUBJECT, BOOKS)
  expect(await tapThrough()).toBe('errBookSubject errBookBooks')
  showGuides(SUBJECT, BOOKS)
  expect(await tapThrough()).toBe('')
})

it('leaves for another time what the pupil broke off, and what is not there', async () => {
  standControls('subject')
  showGuides(BOOKS, SUBJECT)
  await vi.advanceTimersByTimeAsync(0)
  expect(guide.value?.text).toBe(SUBJECT.text)
  guide.value?.leave(false)
  expect(await tapThrough()).toBe('')
  expect(readGuideFlags()).toEqual({ errBookSubject: true })

  standControls('subject', 'books')
  showGuides(SUBJECT, BOOKS)
  expect(await tapThrough()).toBe('errBookBooks')
})

it('waits for a page that is still busy, and stays with it below another one', async () => {
  standControls('subject')
  const stack = globalNavigator.pages as Page[]
  notices.loading = true
  showGuides(SUBJECT)
  await vi.advanceTimersByTimeAsync(1000)
  expect(guide.value).toBeUndefined()
  notices.loading = false
  await vi.advanceTimersByTimeAsync(100)
  expect(guide.value).toMatchObject(SUBJECT)
  stack.push({ path: 'pages/login' } as Page)
  expect(guide.value).toBeUndefined()
  stack.pop()
  expect(await tapThrough()).toBe('errBookSubject')
})

const SCREEN = { width: 390, height: 844 }
const HAND = { width: 144, height: 72 }

it.each([
  [
    'at the top right',
    { left: 340, top: 4, width: 48, height: 48 },
    undefined,
    { hole: { left: 334, top: 0, width: 56, height: 58 }, caption: { left: 98, top: 70 } },
  ],
  [
    'at the bottom',
    { left: 95, top: 780, width: 200, height: 48 },
    undefined,
    { hole: { left: 89, top: 774, width: 212, height: 60 }, caption: { left: 55, top: 682 } },
  ],
  [
    'to be swiped',
    { left: 0, top: 90, width: 390, height: 754 },
    HAND,
    { hole: { left: 0, top: 84, width: 390, height: 760 }, caption: { left: 55, top: 512 } },
  ],
])('speaks beside a control %s', (_, control, hand, places) => {
  expect(placeGuide(SCREEN, control, { width: 280, height: 80 }, hand)).toEqual(places)
})
