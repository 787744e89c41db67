import { computed } from 'vue'
import { DIALOG_STATUS, templateDialog } from '@/common-components/promiseDialogs'
import { rememberChanges } from '../answers'
import { revealAnswers } from '../groups'
import type { Channel } from '../records'
import { alertSaveFailure } from '../saving'
import type { Group } from './useGroup'

const ASKED = 'checkAnswerFirstTime'

interface CheckSettings {
  /** What the pupil hands in, in the words of the first question. */
  whole: '整篇提交' | '单题提交'
  /** Where the answers are revealed without telling the server. */
  localChannels: Channel[]
  clearsChanges: 'never' | 'saved' | 'always'
}

/** Reveals the answers of a group, once and for good. The first time ever the pupil is asked. */
export function useCheck(group: Group, { whole, localChannels, clearsChanges }: CheckSettings) {
  const { player, article, currentSubmit, answers, isRevealed } = group
  /** Read from the records, so that a page built anew meanwhile knows it, too. */
  const checkReviewLoading = computed(() => Boolean(currentSubmit.FeedbackViewed) && !isRevealed.value)

  async function checkAnswerFeedbackView() {
    const clearChanges = rememberChanges(answers)
    currentSubmit.FeedbackViewed = true
    if (localChannels.includes(player.params.channel)) {
      revealAnswers(article)
      if (clearsChanges === 'always') clearChanges()
      return
    }
    try {
      await player.saveSubmitData(0, 'checkSave')
      revealAnswers(article)
      if (clearsChanges !== 'never') clearChanges()
    } catch (failure) {
      currentSubmit.FeedbackViewed = false
      alertSaveFailure(failure, '查看答案失败')
    }
  }

  async function check() {
    if (checkReviewLoading.value || isRevealed.value) return
    if (localStorage.getItem(ASKED)) return checkAnswerFeedbackView()
    const asked = () => localStorage.setItem(ASKED, 'true')
    const question = templateDialog.show(
      {
        dialog_title: '<img src="images/errorCorrection/introduce/icon_prompt_normal.svg" alt=""> 温馨提示',
        dialog_content: `${whole}后，你对本题的<br>作答将无法修改<br>确定要提交吗？`,
        dialog_sure: '确定',
        dialog_cancel: '取消',
      },
      status => status === DIALOG_STATUS.DIALOG_CLOSE_SUCCESS && asked(),
    )
    try {
      await question
    } catch {
      return templateDialog.hide()
    }
    await templateDialog.hide()
    asked()
    await checkAnswerFeedbackView()
  }

  return { checkReviewLoading, check }
}
