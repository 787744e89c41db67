import { reactive } from 'vue'
import { useAnswer } from '@/common-components/useAnswer'
import { usePage } from '@/core/page'
import { getService, type Textbook } from './services'
import { chooseTextbook, chosenTextbook } from './textbookChoice'

/** Lets the pupil choose the textbook whose units the error book offers. */
export function chooseBookController() {
  const page = usePage<{ subjectId: number }>()
  const { subjectId } = page.data

  const answer = useAnswer(async () => {
    const { data } = await getService.getTextbooks(subjectId)
    events.errbookChooseId =
      chosenTextbook(subjectId).errbookChooseId ??
      (data.length ? chooseTextbook(subjectId, data[0]).errbookChooseId : 0)
    return data
  })

  const events = reactive({
    textbooks: answer,
    errbookChooseId: 0,
    choose(textbook: Textbook) {
      events.errbookChooseId = chooseTextbook(subjectId, textbook).errbookChooseId
      page.close()
    },
  })
  return events
}
