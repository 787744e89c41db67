import { reactive } from 'vue'
import { playerPage } from '@/common-components/homework/playerPage'
import { urlOf } from '@/core/config'
import { http } from '@/core/http'
import { globalNavigator } from '@/core/navigator'
import { usePage } from '@/core/page'
import { countTimeFilter, indexFilter } from './filters'
import type { LaunchItem } from './player/records'

interface ReportQuestion {
  CorrectResponse: boolean
}

interface ScoreInfo {
  /** A correction has none, and no time. */
  percentScore?: number
  /** Of a homework as the pupil reads it, of a practice in seconds. */
  timeSpent?: number | string
  sum: number
  correctNum: number
  /** A practice has other names for its sum and its right answers. */
  totalQuestions?: number
  correctCount?: number
  QuestionCategorys: { CategoryTitle: string; QuestionGroups: { Questions: ReportQuestion[] }[] }[]
}

/** How a question stands; each is also the class of its look. */
export const MARKS = { right: '正确', wrong: '错误', withheld: '' }

const isIntensified = ({ correctionType }: LaunchItem) => correctionType === 'INTENSIFYEMEND'

function scoreAddress(item: LaunchItem) {
  if (item.channel === 'errorCorrection') {
    return urlOf('emendBasePath', `/sec/homework/report${isIntensified(item) ? '/intensifyEmend' : ''}`, {
      sessionUserTrackingId: item.sessionUserTrackingId,
      homeworkAssessmentId: item.assessmentId,
      sessionId: item.sessionId,
      subjectId: item.subjectId,
      attemptNo: item.HomeworkAssessmentEmendUserTracking?.attemptNo ?? 1,
    })
  }
  if (item.channel === 'errorBook') {
    return urlOf('qdPath', '/api/emendbook/v1/sec/getEmendbookScoreInfo', { practiceId: item.PracticeId })
  }
  if (item.channel === 'playlist') {
    return urlOf('appStudentBasePath', '/sec/getPlaylistScoreInfo', {
      courseId: item.courseId,
      moduleId: item.moduleId,
      attemptNo: item.attemptNo,
      userId: item.userId,
      isReview: item.isReview,
      assessmentId: item.assessmentId,
      isPreview: item.isPreview,
      sessionId: item.courseSessionId,
      sessionUserTrackingId: item.sessionUserTrackingId,
    })
  }
  return urlOf('appStudentBasePath', '/sec/getHomeworkScoreInfo', {
    homeworkAssessmentId: item.assessmentId,
    sessionId: item.sessionId,
    sessionUserTrackingId: item.sessionUserTrackingId,
    userId: item.userId,
  })
}

/** What was handed in, question by question. */
export function taskReportController() {
  const page = usePage<LaunchItem | undefined>()
  // A link from outside opens the page without an item; it then says that there is no report.
  const item = page.data ?? ({} as LaunchItem)
  const newest = page.latest()
  const isCorrection = item.channel === 'errorCorrection'
  const events = reactive({
    title: isCorrection ? '订正报告' : '成绩报告',
    info: null as ScoreInfo | null,
    failed: false,
    isWithheld: Boolean(item.releaseAnswerAtFinish),
    releaseText: item.releaseAnswerAtFinish,
    load,
    markOf({ CorrectResponse }: ReportQuestion): keyof typeof MARKS {
      if (events.isWithheld) return 'withheld'
      return CorrectResponse ? 'right' : 'wrong'
    },
    number: (categoryIndex: number, groupIndex: number, questionIndex: number) =>
      indexFilter(questionIndex, {
        categorys: events.info?.QuestionCategorys ?? [],
        categoryIndex,
        groupIndex,
      }),
    turnTo(categaryIndex: number, groupIndex: number, questionIndex: number) {
      const data: LaunchItem = { ...item, categaryIndex, groupIndex, questionIndex, prePage: 'taskReport' }
      if (isCorrection) {
        data.channel = 'correctionReport'
        data.correctionReportType = isIntensified(item) ? 'intensifyEmend' : 'emend'
      }
      const player = playerPage(item)
      if (player) globalNavigator.pushPage(player, { data })
    },
  })

  async function load() {
    events.failed = false
    try {
      const { data } = await newest(http.get<ScoreInfo>(scoreAddress(item)))
      const { sum = data.totalQuestions ?? 0, correctNum = data.correctCount ?? 0 } = data
      const timeSpent = typeof data.timeSpent === 'number' ? countTimeFilter(data.timeSpent) : data.timeSpent
      events.info = { ...data, sum, correctNum, timeSpent }
    } catch {
      events.failed = true
    }
  }

  load()
  return events
}
