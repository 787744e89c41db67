import { reactive } from 'vue'
import { type GuideStep, showGuides } from '@/common-components/guides/guides'
import { correctionPlayer } from '@/common-components/homework/correction'
import type { EmendTracking, LaunchItem, Position } from '@/common-components/homework/launchItem'
import { withTextTwins } from '@/common-components/homework/taskRecords'
import { testResultService } from '@/common-components/homework/testResultService'
import { broadcast } from '@/core/broadcast'
import { oneAtATime } from '@/core/doubleTap'
import { reasonOf } from '@/core/http'
import { globalNavigator } from '@/core/navigator'
import { usePage } from '@/core/page'

/** How one part of a correction went: the wrong questions once more, or the practice after them. */
export interface EmendReport {
  Type: 'emend' | 'intensifyEmend'
  sum: number
  correctNum: number
  wrongNum?: number
  coin: number
  QuestionCategorys: {
    CategoryTitle: string
    QuestionGroups: { GroupType: number; Questions: { CorrectResponse: number }[] }[]
  }[]
}

const GUIDE: GuideStep = { flag: 'correctionReport', target: 'continue', text: '还有错题？点这里再改一次' }

const FINISHED = 3

/** The newest attempt that can be shown: one that is under way has no result yet. */
const finishedAttempt = ({ attemptNo, statusId }: EmendTracking) =>
  Math.max(1, statusId === FINISHED ? attemptNo : attemptNo - 1)

/** Later attempts hold only what was still wrong, but all of it counts. */
function rightAnswers(report: EmendReport, record: Partial<EmendTracking>, isContinueEmend?: boolean) {
  if (isContinueEmend) return ''
  const { sum, correctNum, wrongNum = 0 } = report
  const { emendQuestionCount: count = sum } = record
  return isContinueEmend === undefined ? `${count - wrongNum}/${count}` : `${correctNum}/${sum}`
}

/** How the correction of a homework went, and what is still wrong. */
export function correctionReportController() {
  const page = usePage<LaunchItem>()
  const item = page.data
  const newest = page.latest()

  const events = reactive({
    /** The wrong questions alone have to be corrected. */
    isOnePart: item.emendTypeCode === 'ERROR_QUESTIONS',
    emendReportData: null as EmendReport | null,
    intensifyEmendReportData: null as EmendReport | null,
    /** How much is right by now, such as "3/5"; nothing where the server doesn't count. */
    right: '',
    attemptNo: 1,
    mayContinue: false,
    failed: false,
    init,
    goCorrectionReview: oneAtATime(goCorrectionReview),
    continueEmend: oneAtATime(continueEmend),
  })
  let tracking: EmendTracking | null = null

  async function getCorrectionType() {
    const { data } = await testResultService.getCorrectionType(item)
    const record = data.HomeworkAssessmentEmendUserTracking
    return { ...data, record: record && withTextTwins(record) }
  }

  async function readReports() {
    const { record, isContinueEmend } = await getCorrectionType()
    const attemptNo = record ? finishedAttempt(record) : 1
    const [emend, practice] = await Promise.all([
      testResultService.getEmendReportData<EmendReport>({ ...item, attemptNo }),
      events.isOnePart
        ? undefined
        : testResultService.getIntensifyEmendReportData<EmendReport>(item).catch(() => undefined),
    ])
    return { record: { ...record, attemptNo }, isContinueEmend, emend: emend.data, practice: practice?.data }
  }

  async function init() {
    events.failed = false
    try {
      const { record, isContinueEmend, emend, practice } = await newest(readReports())
      tracking = record
      events.attemptNo = record.attemptNo
      events.mayContinue = isContinueEmend === undefined
      events.right = rightAnswers(emend, record, isContinueEmend)
      events.emendReportData = emend
      if (page.isTop.value) showGuides(GUIDE)
      events.intensifyEmendReportData = practice ?? null
    } catch (failure) {
      console.debug('The correction has no report', reasonOf(failure))
      events.failed = true
    }
  }

  async function goCorrectionReview(position: Position, correctionReportType: EmendReport['Type']) {
    const data: LaunchItem = {
      ...item,
      ...position,
      prePage: 'taskReport',
      channel: 'correctionReport',
      correctionReportType,
      HomeworkAssessmentEmendUserTracking: tracking,
    }
    await globalNavigator.pushPage(correctionPlayer(item), { data })
  }

  /** One more attempt at what is still wrong, or the one that was begun. */
  async function continueEmend() {
    const { record } = await getCorrectionType().catch(() => ({ record: null }))
    if (!record) return
    const attemptNo = record.statusId === FINISHED ? record.attemptNo + 1 : record.attemptNo
    const data: LaunchItem = {
      ...item,
      channel: 'errorCorrection',
      prePage: 'correctionIntroduce',
      correctionType: 'CONTINUEEMEND',
      HomeworkAssessmentEmendUserTracking: { ...record, attemptNo },
    }
    await globalNavigator.pushPage(correctionPlayer(item), { data })
  }

  page.onBackButton(() => {
    broadcast('change_Correction_Entrance_status', 'need_change')
    page.close()
  })
  page.on('emendReportRefresh', init)
  init()
  return events
}
