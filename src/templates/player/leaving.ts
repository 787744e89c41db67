import { openerList } from '@/common-components/homework/openerList'
import { getTaskItemService, readTask } from '@/common-components/homework/taskRecords'
import { type DialogOptions, templateDialog } from '@/common-components/promiseDialogs'
import { root } from '@/core/appState'
import { broadcast } from '@/core/broadcast'
import type { Failure } from '@/core/http'
import { loadingModal } from '@/core/notices'
import { ask, REMINDER } from './asking'
import type { Test } from './buildTest'
import { GroupType, type LaunchItem } from './records'
import { alertSaveFailure, isSavedOnTheWay, type SaveSubmitData } from './saving'
import { templateService } from './templateService'

const DOOR = '<img src="images/templates/back_button_dialog_img.png" alt="">'

const EXIT: DialogOptions = {
  dialog_content: `确认退出当前测试吗？<br>退出不会影响作答过的题目<br>${DOOR}`,
  dialog_sure: '确定',
  dialog_cancel: '取消',
}

const timeOver = (text: string): DialogOptions => ({
  dialog_content: `${text}<br>${DOOR}`,
  dialog_sure: '看结果',
  cover: true,
  type: 'needPop',
  closeIcon: true,
})

const DICTATION_OVER: DialogOptions = {
  dialog_title: REMINDER,
  dialog_content: '<big>答题时间已经结束了啦</big><br><small>快去拍照上传你的答案吧</small>',
  dialog_sure: '去上传',
  cover: true,
  type: 'needPop',
  closeIcon: true,
}

/** The ways out of a test that is under way: back, an app in the background, the end of the time. */
export function leaving(test: Test, saveSubmitData: SaveSubmitData, savesSettled: () => Promise<void>) {
  const { dealData, submitData, item, isReview, page, sheet } = test
  const tellList = openerList(item.channel === 'selfStudy' ? 'comSimCurrentItem' : 'currentItem')
  let hasFailed = false

  /** Instructions on the screen have nothing to save. */
  async function exitSave() {
    const group = test.activeGroup()
    dealData.questionActiveIndex = group.currentTargetElem?.activeIndex ?? 0
    if (isSavedOnTheWay(item) && test.submitGroupOf(group)) {
      await saveSubmitData(dealData.questionActiveIndex, 'exitSave')
    }
  }

  /** Keeps the dialog's promise: nobody leaves without the answers, unless told so once. */
  async function leaveSaved() {
    if (hasFailed) {
      exitSave().catch(() => {})
      return page.close()
    }
    loadingModal.show()
    try {
      await exitSave()
      page.close()
    } catch (failure) {
      alertSaveFailure(failure)
      if ((failure as Failure).status === 409) page.close()
      else hasFailed = true
    } finally {
      loadingModal.hide()
    }
  }

  async function exitTemplate() {
    if (sheet.isOpen) return sheet.hide()
    if (!isReview && !submitData.IsAssessmentCompleted) {
      if (await ask(EXIT)) await leaveSaved()
      return
    }
    if (item.correctionType === 'CONTINUEEMEND') broadcast('emendReportRefresh')
    else if (item.correctionType === 'EMEND' && item.emendTypeCode === 'ERROR_QUESTIONS') {
      broadcast('taskReportRefresh')
    }
    page.close()
  }

  async function goToBackground() {
    if (dealData.Type) return
    if (!submitData.IsAssessmentCompleted) exitSave().catch(() => {})
    await templateDialog.hide()
    page.close()
  }

  function showResult(more?: Partial<LaunchItem>) {
    const report =
      item.channel === 'selfStudy'
        ? 'pages/selfStudy/comprehensiveSimulation/comSimResult'
        : 'pages/templates/taskReport'
    return page.replaceBy(report, { data: { ...item, ...more, prePage: 'exercise' } })
  }

  /** Answers on paper are handed in as photographs. */
  const takePhotos = () =>
    page.replaceBy('pages/templates/component/article/wordTakePhoto', { data: { ...item, submitData } })

  async function timeEnd() {
    if (!isSavedOnTheWay(item)) return
    const isDictation = dealData.QuestionGroups[0].GroupType === GroupType.dictationPreview
    // What is tapped from now on would not be handed in. But a login page above must stay within reach.
    if (page.isTop.value) {
      if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
      loadingModal.show()
    }
    try {
      if (isDictation) {
        const { sessionUserTrackingId, statusId } = item
        const statusCode = 'NOT_UPLOADED'
        await templateService.updUserTrackingStatus({ sessionUserTrackingId, statusId, statusCode })
      } else await saveSubmitData(0, 'submit')
    } catch (failure) {
      return alertSaveFailure(failure)
    } finally {
      loadingModal.hide()
    }
    if (isDictation) {
      await ask(DICTATION_OVER)
      await takePhotos()
    } else {
      await ask(timeOver(test.settings.texts.timeOver))
      await showResult()
    }
  }

  async function whatBecameOfIt() {
    if (item.channel === 'selfStudy') {
      const paper = { suitId: item.suitId, userId: root.user?.ubuserId }
      return (await getTaskItemService.getSpecificExercises(paper)).data
    }
    return readTask(item)
  }

  /** The list that opened the test shows what has become of it; the last save must have arrived by then. */
  async function refreshOpener() {
    if (isReview) return
    if (item.channel === 'playlist') broadcast('unitRefresh')
    if (item.channel !== 'homework' && item.channel !== 'selfStudy') return
    await savesSettled()
    await tellList(whatBecameOfIt())
  }

  return { exitTemplate, goToBackground, timeEnd, refreshOpener, showResult, takePhotos }
}
