import { toRaw } from 'vue'
import type { LaunchItem } from '@/common-components/homework/launchItem'
import { root } from '@/core/appState'
import { type Failure, NO_ANSWER, type RequestOptions } from '@/core/http'
import { showAlert } from '@/core/notices'
import { rememberChanges } from './answers'
import { checkAllFeedbackViewed } from './builders'
import type { Test } from './buildTest'
import { revealAnswers } from './groups'
import { otherDevice } from './otherDevice'
import type { SubmitData, SubmitGroup, SubmitQuestion } from './records'
import { saveChain } from './saveChain'
import { templateService } from './templateService'
import { UploadFailed } from './uploads'

export type Saves = ReturnType<typeof saving>
export type SaveAction = 'submit' | 'exitSave' | 'checkSave'
/** What a request asks for beside saving: the end of the test, or the answers of a group. */
type Wish = 'submit' | SubmitGroup

/** The most that a browser sends for a page that is being closed. */
const KEEPALIVE_BYTES = 64 * 1024

/** In a practice or a preview nothing is saved because the pupil moves on or leaves. */
export const isSavedOnTheWay = ({ channel }: LaunchItem) =>
  channel !== 'errorBook' && channel !== 'manageCheckPreview'

/** Names the pupil's answers to a test, wherever it is opened from. */
export const recordOf = (item: LaunchItem) =>
  [
    root.user?.ubuserId,
    item.channel,
    item.assessmentId,
    item.sessionId ?? item.courseSessionId,
    item.suitId ?? item.PracticeId,
    item.correctionType === 'INTENSIFYEMEND',
    item.HomeworkAssessmentEmendUserTracking?.attemptNo ?? item.attemptNo ?? 1,
  ].join()

type ChangeIds = (resourceIds: string[]) => string[]

/** A photograph may arrive after its page has gone: it joins the answers as they are by then. */
const newestVisits = new Map<string, (change: ChangeIds) => Promise<void>>()

const reported = new WeakSet<object>()

/** A missing network has been reported already, and so may a request that stood for several saves. */
export function alertSaveFailure(failure: unknown, other = '提交失败') {
  const { status } = failure as Partial<Failure>
  if (reported.has(failure as object)) return
  reported.add(failure as object)
  if (failure instanceof UploadFailed) return showAlert('提示', failure.message)
  if (status !== -1) showAlert('提示', status === 409 ? '作业已提交' : other)
}

/** Every save of a test goes through here, each with the whole payload. */
export function saving(test: Test) {
  const { dealData, submitData, item, isReview, sheet, page } = test
  const pupil = root.user?.ubuserId
  const { prepareSave, wake, ...device } = otherDevice(test)

  function checkPupil() {
    if (pupil && root.user?.ubuserId !== pupil) throw NO_ANSWER
  }

  /** What is handed in or checked is marked in this payload alone, until the server has taken it. */
  function payloadFor(wishes: Wish[]) {
    const checked = wishes.map(toRaw)
    const { QuestionCategorys, ...others } = toRaw(submitData)
    const payload: SubmitData = {
      ...others,
      QuestionCategorys: QuestionCategorys.map(category => ({
        ...category,
        QuestionGroups: category.QuestionGroups.map(group =>
          checked.includes(group) ? { ...group, FeedbackViewed: true } : group,
        ),
      })),
    }
    payload.IsAssessmentCompleted =
      wishes.includes('submit') || (wishes.length > 0 && checkAllFeedbackViewed(payload))
    return payload
  }

  async function send(wishes: Wish[], options: RequestOptions) {
    // A finished test takes no more answers, and a plain save would open it again.
    if (submitData.IsAssessmentCompleted) return
    if (!wishes.length && !isSavedOnTheWay(item)) return
    checkPupil()
    const hasArrived = isSavedOnTheWay(item) ? await prepareSave(options.keepalive) : () => {}
    checkPupil()
    const payload = payloadFor(wishes)
    const keepalive = options.keepalive && new Blob([JSON.stringify(payload)]).size < KEEPALIVE_BYTES
    try {
      await templateService.saveUserResponse(payload, item.channel, { ...options, keepalive })
    } catch (failure) {
      // The test has been handed in: only the answer to an earlier try got lost.
      const isDone = submitData.IsAssessmentCompleted || wishes.includes('submit')
      if ((failure as Failure).status !== 409 || !isDone) throw failure
    }
    // An overtaken save that is answered late does not open it again.
    submitData.IsAssessmentCompleted ||= payload.IsAssessmentCompleted
    for (const wish of wishes) if (wish !== 'submit') wish.FeedbackViewed = true
    test.mayLeave.value = false
    hasArrived()
  }

  const record = recordOf(item)
  const chain = saveChain(record, send)

  /** Whoever goes back meanwhile waits no longer, and hands nothing in. */
  async function saveWhole(wish?: 'submit') {
    if (test.hasUploads()) {
      await test.uploadsArrived()
      if (!page.isOpen) return
    }
    await chain.save(wish)
  }

  async function saveSubmitData(questionIndex: number, action?: SaveAction, group = test.activeGroup()) {
    const answers = test.submitGroupOf(group)
    if (action === 'submit') {
      sheet.hide()
      if (submitData.IsAssessmentCompleted) return new Promise<void>(resolve => setTimeout(resolve, 500))
    }
    Object.assign(submitData, test.placeOf(group, questionIndex))

    if (action === 'submit') return test.cover(() => saveWhole('submit'))
    if (action === 'exitSave') return test.cover(() => saveWhole())
    if (action !== 'checkSave' || !answers) return chain.save()
    const clearChanges = rememberChanges(answers.Questions)
    test.checking.add(answers)
    try {
      await chain.save(answers)
      revealAnswers(group)
      clearChanges()
    } finally {
      test.checking.delete(answers)
    }
  }

  /** Saves what has changed among these answers, because the pupil goes on. */
  async function saveChanges(answers: SubmitQuestion[], questionIndex: number) {
    if (isReview || !isSavedOnTheWay(item) || !answers.some(({ isChange }) => isChange)) return
    const clearChanges = rememberChanges(answers)
    try {
      await saveSubmitData(questionIndex)
      clearChanges()
    } catch (failure) {
      alertSaveFailure(failure)
    }
  }

  /** The photographs of a writing, whenever one has come or gone; the next save sends them again. */
  async function changePhotographs(change: ChangeIds) {
    submitData.ImageResourceUUIDList = change(submitData.ImageResourceUUIDList ?? [])
    if (!isReview) await saveSubmitData(dealData.questionActiveIndex).catch(() => {})
  }
  if (!isReview) {
    newestVisits.set(record, changePhotographs)
    page.untilGone(() => {
      const isNewest = newestVisits.get(record) === changePhotographs
      if (isNewest && !test.hasUploads()) newestVisits.delete(record)
    })
  }
  // An earlier visit may have left answers that never arrived.
  if (device.hasUnsaved()) saveSubmitData(dealData.questionActiveIndex).catch(() => {})
  const saveWritingData: typeof changePhotographs = change =>
    (newestVisits.get(record) ?? changePhotographs)(change)

  return {
    saveSubmitData,
    saveChanges,
    saveWritingData,
    savesSettled: chain.settled,
    wake: isSavedOnTheWay(item) ? wake : () => {},
    ...device,
  }
}
