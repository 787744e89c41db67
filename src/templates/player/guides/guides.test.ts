import { beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import { reactive } from 'vue'
import { readGuideFlags } from '@/common-components/guideFlags'
import { broadcast } from '@/core/broadcast'
import { runPage } from '@/testing/runPage'
import { placeGuide } from './guidePlaces'
import { commonGuideController, type GuideSituation } from './guides'

beforeEach(() => {
  vi.useFakeTimers()
  return () => vi.useRealTimers()
})

function open(situation: GuideSituation) {
  const { events, leave } = runPage(() => commonGuideController(situation))
  onTestFinished(leave)
  const shown = () => events.templateGuideSrc1?.replace(/.*\/|\.png/g, '')
  function tap() {
    events.commonGuideClick()
    vi.advanceTimersByTime(100)
  }
  /** The guides that a pupil taps through. */
  function chain() {
    const names: (string | undefined)[] = []
    for (; events.current; tap()) names.push(shown())
    return names.join(' ')
  }
  return { chain, leave }
}

it.each([
  [{ groupType: 1 }, 'answer_sheet1 single_submit1 vocabulary_slide1'],
  [{ groupType: 1, disabledFeedback: true }, 'answer_sheet1 vocabulary_slide1'],
  [{ groupType: 2, articleType: 'A' }, 'question_num1 article_slide1 question_area1'],
  [{ groupType: 2, articleType: 'C' }, 'question_num1 vocabulary_slide1 question_area1'],
  [{ groupType: 15 }, 'question_num1 vocabulary_slide1 question_area1'],
  [{ groupType: 16 }, 'question_num1 article_slide1 question_area1'],
  [{ groupType: 3 }, ''],
])('a first test that starts with %o leads through "%s"', (situation, guides) => {
  const first = open(situation)
  expect(first.chain()).toBe(guides)
  first.leave()
  expect(open(situation).chain()).toBe('')
})

it('shows what happens later in a test, and goes on with the group on the screen', () => {
  const situation = reactive<GuideSituation>({ groupType: 3 })
  const { chain } = open(situation)
  expect(localStorage.getItem('modelIdentity')).toBe('{}')

  broadcast('completeSubmitGuide')
  expect(chain()).toBe('complete_submit1')
  situation.groupType = 2
  broadcast('templateGuide', { groupType: 2 })
  broadcast('questionRaiseGuide')
  expect(chain()).toBe('question_raise1 article_slide1 question_area1')
  broadcast('wholeSubmitGuide')
  expect(chain()).toBe('whole_submit1')
  expect(Object.keys(readGuideFlags())).toHaveLength(6)
})

it('never speaks of checking answers where that is not allowed', () => {
  const { chain } = open({ groupType: 3, disabledFeedback: true })
  broadcast('wholeSubmitGuide')
  expect(chain()).toBe('')
  expect(readGuideFlags().wholeSubmit).toBeUndefined()
})

it.each([
  ['at the top right', { x: 366, y: 26 }, { left: 288, top: 0 }, { left: 118, top: 72 }],
  ['at the bottom', { x: 195, y: 800 }, { left: 135, top: 770 }, { left: 65, top: 638 }],
  ['scrolled out of sight', { x: 195, y: 1200 }, { left: 135, top: 772 }, { left: 65, top: 640 }],
])('places a guide for a thing %s', (_, thing, mark, caption) => {
  const screen = { width: 390, height: 844 }
  const sizes = [
    { width: 120, height: 60 },
    { width: 260, height: 120 },
  ] as const
  expect(placeGuide(screen, thing, ...sizes)).toEqual({ mark, caption })
})
