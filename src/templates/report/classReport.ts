import { ref } from 'vue'
import { classWorkbookScoresService } from '@/common-components/homework/classWorkbookScoresService'
import type { LaunchItem } from '@/common-components/homework/launchItem'
import { reasonOf } from '@/core/http'
import { globalNavigator } from '@/core/navigator'

/** From the report of a workbook's test to how the whole class did, where the course shows it. */
export function classReport({ courseId, sessionId }: LaunchItem) {
  const hasClassReport = ref(false)

  async function ask(id: number | string) {
    try {
      hasClassReport.value = (await classWorkbookScoresService.getCourseType(id)).data.viewAchievement
    } catch (failure) {
      console.debug('Nobody knows whether the class has scores', reasonOf(failure))
    }
  }
  if (courseId && sessionId) ask(courseId)

  return {
    hasClassReport,
    goWorkbookScore: () =>
      globalNavigator.pushPage('pages/classWorkbookScores/classAchievement', {
        data: { courseId, sessionId },
      }),
  }
}
