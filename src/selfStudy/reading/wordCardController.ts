import { reactive } from 'vue'
import { broadcast } from '@/core/broadcast'
import { tellFailure } from '@/core/notices'
import { usePage } from '@/core/page'
import { useOnlineGate } from '../online'
import { loadQuestions } from './questions'
import { type StepData, selfStudyReadingService, type Word } from './readingService'
import { useWordSound } from './wordSound'

/** The first step of a level: its new words. Leaving the page in any way completes it. */
export function readingWordCardController() {
  const page = usePage<StepData>()
  const whenOnline = useOnlineGate()

  const events = reactive({
    wordCardData: [] as Word[],
    isSaving: false,
    sound: useWordSound(6),
    backOrFinishBtn: () => (events.wordCardData.length ? whenOnline(leave) : page.close()),
  })

  async function leave() {
    events.isSaving = true
    try {
      await selfStudyReadingService.saveReadingTemplateData(1, page.data)
    } catch (failure) {
      tellFailure(failure, '数据提交失败，请联系客服')
    }
    page.close()
    // Also after a failure: perhaps only the answer was lost.
    broadcast('updateLevelListData')
  }
  page.onBackButton(events.backOrFinishBtn)

  loadQuestions(page, 'wordPreviewQuestionList').then(questions => {
    events.wordCardData = questions?.wordPreviewQuestionList ?? []
  })
  return events
}
