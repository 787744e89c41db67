import { reactive } from 'vue'
import { type GuideStep, showGuides } from '@/common-components/guides/guides'
import { askCorrectionType, openCorrectionPlayer } from '@/common-components/homework/correction'
import { type CorrectionType, correctionService } from '@/common-components/homework/correctionService'
import type { EmendTracking, LaunchItem, Position } from '@/common-components/homework/launchItem'
import { withTextTwins } from '@/common-components/homework/taskRecords'
import { broadcast } from '@/core/broadcast'
import { oneAtATime } from '@/core/doubleTap'
import { reasonOf } from '@/core/http'
import { globalNavigator } from '@/core/navigator'
import { usePage } from '@/core/page'
import { type EmendReport, reportService } from '../report/reportService'

const GUIDE: GuideStep = { flag: 'correctionReport', target: 'continue', text: '还有错题？点这里再改一次' }

const FINISHED = 3

/** The newest attempt that can be shown: one that is under way has no result yet. */
const finishedAttempt = ({ attemptNo, statusId }: EmendTracking) =>
  Math.max(1, statusId === FINISHED ? attemptNo : attemptNo - 1)

const trackingOf = ({ HomeworkAssessmentEmendUserTracking: record }: CorrectionType) =>
  record && withTextTwins(record)

/** Later attempts hold only what was still wrong, but all of it counts. */
function rightAnswers(report: EmendReport, record: Partial<EmendTracking>, isContinueEmend?: boolean) {
  if (isContinueEmend) return ''
  const { sum, correctNum, wrongNum } = report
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
    /** The next attempt is on its way to the screen. */
    isContinuing: false,
    continueEmend: oneAtATime(continueEmend),
  })
  let tracking: EmendTracking | null = null

  async function readReports() {
    const { data } = await correctionService.getCorrectionType(item)
    const isContinueEmend = data.isContinueEmend ?? undefined
    const record = trackingOf(data)
    const attemptNo = record ? finishedAttempt(record) : 1
    const [emend, practice] = await Promise.all([
      reportService.getEmendReportData({ ...item, attemptNo }),
      events.isOnePart ? undefined : reportService.getIntensifyEmendReportData(item).catch(() => undefined),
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
    await openCorrectionPlayer(item, player => globalNavigator.pushPage(player, { data }))
  }

  /** One more attempt at what is still wrong, or the one that was begun. */
  async function continueEmend() {
    events.isContinuing = true
    await openNextAttempt().finally(() => {
      events.isContinuing = false
    })
  }

  async function openNextAttempt() {
    const answer = await askCorrectionType(item, page.page)
    const record = answer && trackingOf(answer.data)
    if (!record) return
    const attemptNo = record.statusId === FINISHED ? record.attemptNo + 1 : record.attemptNo
    const data: LaunchItem = {
      ...item,
      channel: 'errorCorrection',
      prePage: 'correctionIntroduce',
      correctionType: 'CONTINUEEMEND',
      HomeworkAssessmentEmendUserTracking: { ...record, attemptNo },
    }
    await openCorrectionPlayer(item, player => globalNavigator.pushPage(player, { data, from: page.page }))
  }

  page.onBackButton(() => {
    broadcast('change_Correction_Entrance_status', 'need_change')
    // The score report below tells the lists, too, but it may have failed to load.
    broadcast('change_homework_list_correction_status', { item, status: 'correction_finished' })
    page.close()
  })
  page.on('emendReportRefresh', init)
  init()
  return events
}
