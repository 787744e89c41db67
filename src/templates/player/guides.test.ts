import { beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import { broadcast } from '@/core/broadcast'
import { standControls, tapThrough } from '@/testing/controls'
import { runPage } from '@/testing/runPage'
import { usePlayerGuides } from './guides'
import type { DisplayGroup } from './records'

const CHOICE = ['sheet', 'numbers', 'check', 'pages']
const READING = ['sheet', 'numbers', 'article', 'panel', '题目', 'pages']
const TYPED = ['sheet', 'numbers', 'article', 'check', 'pages']

beforeEach(() => {
  vi.useFakeTimers()
  return () => vi.useRealTimers()
})

function open(groupType: number, controls: string[]) {
  standControls(...controls)
  onTestFinished(runPage(() => usePlayerGuides(() => ({ GroupType: groupType }) as DisplayGroup)).leave)
}

it.each([
  ['a choice', 1, CHOICE, 'answerSheet singleSubmit vocabularySlide'],
  ['a choice that may not be checked', 1, ['sheet', 'numbers', 'pages'], 'answerSheet vocabularySlide'],
  ['a reading text', 2, READING, 'questionNum articleSlide questionArea'],
  ['an article to type in', 2, TYPED, 'questionNum articleSlide'],
  ['a word bank', 15, TYPED, 'questionNum articleSlide'],
  ['words to match', 16, READING, 'questionNum articleSlide questionArea'],
  ['a video', 3, CHOICE, ''],
])('a first test that starts with %s leads through "%s"', async (_, groupType, controls, guides) => {
  open(groupType, controls)
  expect(await tapThrough()).toBe(guides)
  open(groupType, controls)
  expect(await tapThrough()).toBe('')
})

it('shows what happens later in a test', async () => {
  open(3, [...READING, 'check', 'submit'])
  expect(localStorage.getItem('modelIdentity')).toBe('{}')
  broadcast('completeSubmitGuide')
  expect(await tapThrough()).toBe('completeSubmit')
  broadcast('questionRaiseGuide')
  expect(await tapThrough()).toBe('questionRaise')
  broadcast('wholeSubmitGuide')
  expect(await tapThrough()).toBe('wholeSubmit')
})
