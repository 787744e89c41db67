import { playerPage } from '@/common-components/homework/playerPage'
import { twoDigits } from '@/core/util'

/** One homework of one pupil, as the lists give it. */
export interface HomeworkTask {
  assessmentId: number | string
  assessmentIdString: string
  sessionUserTrackingId: number | string
  sessionUserTrackingIdString: string
  sessionId: number
  title: string
  subjectId: number
  statusId: number
  questionCount: number
  endDate: number
  score: number | null
  templateType: number
  isOral: boolean
  homeworkType: string
  AssessmentType: number
  requiredEmend: boolean
  emendStatus: string
  emendTypeCode: string
  /** False: nobody sees right or wrong before the deadline. */
  releaseAnswerAtFinish: boolean | null
}

/** When withheld answers will be published; nothing once they may be seen. */
export function releaseText({ releaseAnswerAtFinish, endDate }: HomeworkTask, now = Date.now()) {
  if (releaseAnswerAtFinish !== false || endDate * 1000 <= now) return ''
  const due = new Date(endDate * 1000)
  const day = `${due.getFullYear()}年${twoDigits(due.getMonth() + 1)}月${twoDigits(due.getDate())}日`
  return `${day}${twoDigits(due.getHours())}:${twoDigits(due.getMinutes())}`
}

export const isCorrectionDue = ({ statusId, requiredEmend, emendStatus }: HomeworkTask) =>
  statusId === 3 && requiredEmend && (emendStatus === 'STATUS_TO_BE' || emendStatus === 'STATUS_ONLY_ERROR')

/** The page that a homework opens, and what it needs to know. */
export function launchOf(task: HomeworkTask, userId?: number) {
  const item = {
    channel: 'homework',
    prePage: 'taskList',
    statusId: task.statusId,
    templateType: task.templateType,
    questionAmount: task.questionCount,
    title: task.title,
    sessionId: task.sessionId,
    assessmentId: task.assessmentIdString || task.assessmentId,
    sessionUserTrackingId: task.sessionUserTrackingIdString || task.sessionUserTrackingId,
    userId,
    isReview: false,
    subjectId: task.subjectId,
    isOral: task.isOral,
    homeworkType: task.homeworkType,
    requiredEmend: task.requiredEmend,
    emendTypeCode: task.emendTypeCode,
    AssessmentType: task.AssessmentType,
    releaseAnswerAtFinish: releaseText(task),
  }
  const player = playerPage(item)
  if (isCorrectionDue(task) && !item.releaseAnswerAtFinish) {
    const correction = {
      channel: 'errorCorrection',
      prePage: 'correctionIntroduce',
      correctionType: 'EMEND',
      HomeworkAssessmentEmendUserTracking: null,
    }
    return { path: player, item: { ...item, ...correction } }
  }
  return { path: task.statusId === 3 ? 'pages/templates/taskReport' : player, item }
}
