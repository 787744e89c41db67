import { toRaw } from 'vue'
import { root } from '@/core/appState'
import type { Failure } from '@/core/http'
import { showAlert } from '@/core/notices'
import { clone } from '@/core/util'
import { checkAllFeedbackViewed } from './builders'
import { pauseTimer, playTimer, type Test } from './buildTest'
import { calculateUserSpendTime, startClock } from './clocks'
import { getCurrentFeedbackViewed } from './groups'
import type { LaunchItem, SubmitData } from './records'
import { saveChain } from './saveChain'
import { templateService } from './templateService'

export type SaveAction = 'submit' | 'exitSave' | 'checkSave'
export type SaveSubmitData = (questionIndex: number, actionType?: SaveAction) => Promise<void>

/** In a practice or a preview nothing is saved because the pupil moves on or leaves. */
export const isSavedOnTheWay = ({ channel }: LaunchItem) =>
  channel !== 'errorBook' && channel !== 'manageCheckPreview'

const reported = new WeakSet<object>()

/** A missing network has been reported already, and so may a request that stood for several saves. */
export function alertSaveFailure(failure: unknown, other = '提交失败') {
  const { status } = failure as Partial<Failure>
  if (reported.has(failure as object)) return
  reported.add(failure as object)
  if (status !== -1) showAlert('提示', status === 409 ? '作业已提交' : other)
}

/** Every save of a test goes through here, each with the whole payload as it stands at the call. */
export function saving(test: Test) {
  const { dealData, submitData, timeArray, item, settings, sheet, timer } = test

  const pupil = root.user?.ubuserId
  const chain = saveChain(async (payload, onTheWay) => {
    // The pupil is moving on: sending a long test would hold up the next question.
    if (onTheWay) await new Promise(resolve => setTimeout(resolve))
    // A finished test takes no more answers, and a plain save would open it again.
    if (submitData.IsAssessmentCompleted) return
    if (pupil && root.user?.ubuserId !== pupil) throw new Error('Another pupil has signed in meanwhile')
    await templateService.saveUserResponse(payload, settings.sendsChannel ? item.channel : undefined)
    submitData.IsAssessmentCompleted = payload.IsAssessmentCompleted
  })

  /** Stops the clocks for the time of the save; a failed one sets them going again. */
  function stopClocks() {
    const shown = dealData.articleActiveIndex
    const clock = timeArray[shown]
    const clockRan = clock.beginTime > 0
    const timerRan = timer.status === 'play'
    calculateUserSpendTime(timeArray, shown)
    pauseTimer(test)
    return () => {
      if (timer.status === 'over') return
      if (clockRan && dealData.articleActiveIndex === shown) startClock(clock)
      if (timerRan && !getCurrentFeedbackViewed(test.activeGroup())) playTimer(test)
    }
  }

  async function saveSubmitData(questionIndex: number, actionType?: SaveAction) {
    const group = test.activeGroup()
    const answers = test.submitGroupOf(group)
    if (actionType === 'submit') {
      sheet.hide()
      if (submitData.IsAssessmentCompleted) return new Promise<void>(resolve => setTimeout(resolve, 500))
    }
    // Instructions have no place among the answers: there the former position stays.
    if (answers) Object.assign(submitData, test.placeOf(group, questionIndex))

    const goOn = actionType && stopClocks()
    if (actionType && answers) answers.UserTimeSpent = timeArray[dealData.articleActiveIndex].intervalTime
    const completes =
      actionType === 'submit' || (actionType === 'checkSave' && checkAllFeedbackViewed(submitData))
    const payload: SubmitData = { ...clone(toRaw(submitData)), IsAssessmentCompleted: completes }
    try {
      await chain.add(payload, !actionType)
      // A pupil who went away and came back meanwhile had set them going again.
      if (actionType === 'checkSave' && test.activeGroup() === group) stopClocks()
    } catch (failure) {
      goOn?.()
      throw failure
    }
  }

  /** The photographs of a writing, whenever one has come or gone; the next save sends them again. */
  async function saveWritingData(resourceIds: string[]) {
    submitData.ImageResourceUUIDList = resourceIds
    if (!test.isReview) await saveSubmitData(dealData.questionActiveIndex).catch(() => {})
  }

  return { saveSubmitData, saveWritingData, savesSettled: chain.settled }
}
