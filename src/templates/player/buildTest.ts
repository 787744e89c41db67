import { type Component, markRaw, reactive, ref, shallowRef } from 'vue'
import { hasGuideFlags, readGuideFlags } from '@/common-components/guideFlags'
import { broadcast } from '@/core/broadcast'
import type { usePage } from '@/core/page'
import { prepareDealData, prepareSubmitData } from './builders'
import { prepareTimeArray } from './clocks'
import { getCurrentFeedbackViewed } from './groups'
import type { DisplayGroup, LaunchData, LaunchItem, SubmitGroup } from './records'
import { createTestTimer } from './testTimer'

/** What one subject's player does differently from the others. */
export interface PlayerSettings {
  /** Shows a group of questions. Nothing for kinds that the subject doesn't know: their page stays empty. */
  questionComponent(group: DisplayGroup): Component | undefined
  /** Its tests may belong to self-study, whose answers go elsewhere. */
  sendsChannel: boolean
  /** How long the overlay covers a test that has just been built. */
  coverFor: number
}

export interface Launch {
  page: ReturnType<typeof usePage<LaunchItem>>
  settings: PlayerSettings
  item: LaunchItem
  data: LaunchData
  isReview: boolean
}

/** What the group carousel of the page can be told. */
export interface GroupCarousel {
  goTo(index: number, animated?: boolean): void
  next(): void
}

function answerSheet({ isOral }: LaunchItem) {
  const sheet = reactive({
    isOpen: false,
    show() {
      sheet.isOpen = true
    },
    hide() {
      sheet.isOpen = false
    },
    toggle() {
      sheet.isOpen = !sheet.isOpen
      if (isOral) broadcast('isOpenRefuseChange', sheet.isOpen)
      if (sheet.isOpen && hasGuideFlags() && !readGuideFlags().completeSubmit) {
        broadcast('completeSubmitGuide')
      }
    },
  })
  return sheet
}

/** A test that stands on the screen: its records, its clocks and its parts. */
export function buildTest(launch: Launch, timeEnd: () => void) {
  const { data, item, isReview } = launch
  const dealData = reactive(prepareDealData(data, isReview))
  if (item.channel === 'errorBook') {
    dealData.TimerMode = 0
    dealData.AssessmentTitle = '错题练习'
    item.PracticeId = data.PracticeId
  }
  const submitData = reactive(prepareSubmitData(data, item))
  const isTimed = !isReview && dealData.TimerMode !== 0
  const start = dealData.QuestionGroups[dealData.articleActiveIndex]
  const timer = createTestTimer({
    secLen: dealData.TimerDuration - dealData.UserTimeSpent,
    autoPlay: isTimed && !dealData.Type && !getCurrentFeedbackViewed(start),
    onTimeOver: timeEnd,
    every: launch.page.every,
  })

  return {
    ...launch,
    data: markRaw(data),
    dealData,
    submitData,
    timeArray: prepareTimeArray(dealData),
    isTimed,
    timer,
    sheet: answerSheet(item),
    carousel: shallowRef<GroupCarousel | null>(null),
    /** The pupil is taking a photograph, which sends the app to the background. */
    isPhotoIng: ref(false),
    /** The group on the screen. */
    activeGroup: () => dealData.QuestionGroups[dealData.articleActiveIndex],
    /** Where the answers of a group are written; instructions have none. */
    submitGroupOf: ({ QuestionCategorysIndex, QuestionGroupsIndex }: DisplayGroup): SubmitGroup | undefined =>
      submitData.QuestionCategorys[QuestionCategorysIndex ?? -1]?.QuestionGroups[QuestionGroupsIndex ?? -1],
  }
}

export type Test = ReturnType<typeof buildTest>

export function pauseTimer({ timer }: Test) {
  if (timer.status === 'play') timer.pause()
}

export function playTimer({ timer, isTimed }: Test) {
  if (isTimed && (timer.status === 'pause' || timer.status === 'init')) timer.play()
}
