import { reactive } from 'vue'
import type { CountedTarget } from '@/common-components/dialogs/sharing'
import { type GuideStep, showGuides } from '@/common-components/guides/guides'
import {
  type ClassCourse,
  type ClassScores,
  classWorkbookScoresService,
} from '@/common-components/homework/classWorkbookScoresService'
import { reasonOf } from '@/core/http'
import { globalNavigator } from '@/core/navigator'
import { usePage } from '@/core/page'
import { share } from './share'

const GUIDE: GuideStep = { flag: 'classAchievement', target: 'share', text: '点这里，分享给同学' }

const figuresOf = (scores: ClassScores) => [
  { label: '已完成人数', value: scores.completedCount },
  ...(scores.bindAchievement
    ? [
        { label: '获得成就人数', value: scores.achievementCount },
        { label: '获得成就率', value: `${scores.achievementPercent}%` },
      ]
    : [{ label: '班级完成率', value: `${scores.classCompletePercent}%` }]),
]

/** How the class did in one course of its workbook. */
export function classAchievementController() {
  const page = usePage<ClassCourse>()
  const newest = page.latest()
  const events = reactive({
    scores: null as ClassScores | null,
    /** The large figures, in the order of the screen. */
    figures: [] as { label: string; value: string | number }[],
    /** How many pupils are in each range of the average score. */
    chartValues: [] as number[],
    failed: false,
    isSharing: false,
    load,
    shareClick() {
      events.isSharing = true
    },
    hideDialog() {
      events.isSharing = false
    },
    share(target: CountedTarget) {
      events.hideDialog()
      share(target, page.data)
    },
    goDetail: () =>
      globalNavigator.pushPage('pages/messageCenter/detailMessage', {
        data: { messageId: events.scores?.appLink, studentShare: true },
      }),
  })

  async function load() {
    events.failed = false
    try {
      const { data } = await newest(classWorkbookScoresService.getClassScores(page.data))
      if (!data?.courseTitle) throw new Error('The report is empty')
      events.scores = data
      events.figures = figuresOf(data)
      if (page.isTop.value) showGuides(GUIDE)
      events.chartValues = [data.unCompleted, data.statusLow, data.statusMiddle, data.statusHigh]
    } catch (failure) {
      console.debug('The class has no scores', reasonOf(failure))
      events.failed = true
    }
  }

  load()
  return events
}
