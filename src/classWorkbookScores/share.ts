import { type CountedTarget, shareAndCount, sharedPage } from '@/common-components/dialogs/sharing'
import type { ClassCourse } from '@/common-components/homework/classWorkbookScoresService'

export function share(target: CountedTarget, { courseId, sessionId }: ClassCourse) {
  const page = sharedPage(
    '班级成绩',
    '邀请同学们一起来参加Tolvane网活动',
    `studentShare/${courseId}/${sessionId}`,
  )
  shareAndCount(target, page, 'MOTHERS_DAY_PRACTICE_SCOREINFO')
}
