import { setGuideFlags } from '@/common-components/guides/guideFlags'
import { type GuideStep, showGuides } from '@/common-components/guides/guides'
import { usePage } from '@/core/page'
import { type DisplayGroup, GroupType } from './records'

const STEPS = {
  answerSheet: { flag: 'answerSheet', target: 'sheet', text: '点这里，看哪些题没做' },
  singleSubmit: { flag: 'singleSubmit', target: 'check', text: '点这里，马上知道对不对' },
  vocabularySlide: { flag: 'vocabularySlide', target: 'pages', text: '左右滑一滑，换一题', swipe: true },
  questionNum: { flag: 'questionNum', target: 'numbers', text: '看看你做到第几题啦' },
  articleSlide: { flag: 'articleSlide', target: 'article', text: '在文章上左右滑，换一篇', swipe: true },
  questionArea: { flag: 'questionArea', target: '题目', text: '点这里，打开题目' },
  questionRaise: { flag: 'questionRaise', target: 'panel', text: '在这里左右滑，换一题', swipe: true },
  wholeSubmit: { flag: 'wholeSubmit', target: 'check', text: '做完这组，点这里提交' },
  completeSubmit: { flag: 'completeSubmit', target: 'submit', text: '全做完了，点这里交作业' },
} satisfies Record<string, GuideStep>

/** What a pupil should know of a group of this kind before working on it. */
function openingSteps({ GroupType: type }: DisplayGroup): GuideStep[] {
  switch (type) {
    case GroupType.vocabulary:
      return [STEPS.answerSheet, STEPS.singleSubmit, STEPS.vocabularySlide]
    case GroupType.reading:
    case GroupType.localFibArticle:
    case GroupType.localChoiceArticle:
      return [STEPS.questionNum, STEPS.articleSlide, STEPS.questionArea]
    default:
      return []
  }
}

/** Shows the parts of the player where a pupil meets them first. */
export function usePlayerGuides(activeGroup: () => DisplayGroup) {
  const page = usePage()
  const openGroup = () => showGuides(...openingSteps(activeGroup()))

  page.on('templateGuide', openGroup)
  page.on('questionRaiseGuide', () => showGuides(STEPS.questionRaise))
  page.on('wholeSubmitGuide', () => showGuides(STEPS.wholeSubmit))
  page.on('completeSubmitGuide', () => showGuides(STEPS.completeSubmit))
  // Creates the record of flags: the guide of the answer sheet shows only when there is one.
  setGuideFlags({})
  openGroup()
}
