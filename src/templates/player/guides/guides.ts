import { computed, reactive, shallowRef } from 'vue'
import {
  type GuideFlag,
  type GuideFlags,
  readGuideFlags,
  setGuideFlags,
} from '@/common-components/guideFlags'
import { ignoresTaps } from '@/core/doubleTap'
import { usePage } from '@/core/page'
import { GroupType } from '../records'

interface GuideStep {
  flag: GuideFlag
  /** What marks the thing, and what says what it is for. */
  pictures: [mark: string, caption: string]
  /** The value of `data-guide` on the thing itself. */
  target?: 'sheet' | 'numbers' | 'check' | 'panel' | 'article' | 'submit'
  /** Where the ring stands in a mark that is not drawn in the middle, as a part of its width. */
  hotSpot?: number
}

const step = (flag: GuideFlag, name: string, target?: GuideStep['target']): GuideStep => ({
  flag,
  pictures: [`${name}1`, `${name}2`],
  target,
})

const STEPS = {
  answerSheet: { ...step('answerSheet', 'answer_sheet', 'sheet'), hotSpot: 0.625 },
  questionNum: step('questionNum', 'question_num', 'numbers'),
  questionRaise: {
    flag: 'questionRaise',
    pictures: ['question_raise1', 'vocabulary_slide2'],
    target: 'panel',
  },
  wholeSubmit: step('wholeSubmit', 'whole_submit', 'check'),
  completeSubmit: step('completeSubmit', 'complete_submit', 'submit'),
  singleSubmit: step('singleSubmit', 'single_submit', 'check'),
  vocabularySlide: step('vocabularySlide', 'vocabulary_slide'),
  shortArticleSlide: step('articleSlide', 'vocabulary_slide'),
  articleSlide: step('articleSlide', 'article_slide', 'article'),
  questionArea: step('questionArea', 'question_area', 'panel'),
} satisfies Record<string, GuideStep>

export interface GuideSituation {
  groupType?: number
  articleType?: string | null
  disabledFeedback?: boolean
}

const isArticle = (groupType?: number) =>
  groupType === GroupType.reading ||
  groupType === GroupType.localFibArticle ||
  groupType === GroupType.localChoiceArticle

/** What a group of this type begins with. */
function openingStep(groupType: number | undefined, flags: GuideFlags) {
  if (groupType === GroupType.vocabulary && !flags.answerSheet) return STEPS.answerSheet
  if (isArticle(groupType) && !flags.questionNum) return STEPS.questionNum
}

/** A tap leads on to what the pupil has not seen yet, whatever was showing. */
function nextStep(situation: GuideSituation, flags: GuideFlags): GuideStep | undefined {
  const { groupType, articleType, disabledFeedback } = situation
  const isShort = articleType === 'C' || groupType === GroupType.localFibArticle
  let steps: GuideStep[] = []
  if (groupType === GroupType.vocabulary) {
    steps = disabledFeedback ? [STEPS.vocabularySlide] : [STEPS.singleSubmit, STEPS.vocabularySlide]
  } else if (isArticle(groupType)) {
    steps = [isShort ? STEPS.shortArticleSlide : STEPS.articleSlide, STEPS.questionArea]
  }
  return steps.find(({ flag }) => !flags[flag])
}

const CHANGE = 100

const pictureOf = (name?: string) => name && `images/templates/guidance/${name}.png`

export function commonGuideController(situation: GuideSituation) {
  const page = usePage()
  const current = shallowRef<GuideStep>()
  const isChanging = shallowRef(false)
  let endBackButton = () => {}

  function close() {
    current.value = undefined
    endBackButton()
  }

  function show(next: GuideStep | undefined) {
    // The record is there from the first look on: the answer sheet's guide waits for it.
    setGuideFlags(next ? { [next.flag]: true } : {})
    if (!next) return
    if (!current.value) endBackButton = page.onBackButton(close)
    current.value = next
  }

  function firstLoadGuide(groupType?: number) {
    show(openingStep(groupType, readGuideFlags()))
  }

  function commonGuideClick() {
    if (isChanging.value) return
    ignoresTaps.value = true
    const next = nextStep(situation, readGuideFlags())
    if (!next) return close()
    isChanging.value = true
    show(next)
    page.after(CHANGE, () => {
      isChanging.value = false
    })
  }

  page.on('templateGuide', ({ groupType }) => firstLoadGuide(groupType))
  page.on('questionRaiseGuide', () => show(STEPS.questionRaise))
  page.on('wholeSubmitGuide', () => show(situation.disabledFeedback ? undefined : STEPS.wholeSubmit))
  page.on('completeSubmitGuide', () => show(STEPS.completeSubmit))
  firstLoadGuide(situation.groupType)

  return reactive({
    current,
    isChanging,
    templateGuideSrc1: computed(() => pictureOf(current.value?.pictures[0])),
    templateGuideSrc2: computed(() => pictureOf(current.value?.pictures[1])),
    commonGuideClick,
  })
}
