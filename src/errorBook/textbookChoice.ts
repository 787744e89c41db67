import { changeRecord, readRecord } from '@/core/storedRecord'
import { getService, type Textbook } from './services'

interface ChosenTextbook {
  errbookChooseId: number
  errBookChooseTitle: string
}

const keyOf = (subjectId: number) => `errorBookChooseApp_${subjectId}`

export const chosenTextbook = (subjectId: number) => readRecord<ChosenTextbook>(keyOf(subjectId))

export function chooseTextbook(subjectId: number, textbook: Textbook): ChosenTextbook {
  const choice = {
    errbookChooseId: textbook.homeworkTextbookId,
    errBookChooseTitle: `${textbook.textbookTitle}_${textbook.textbookTermTitle ?? ''}`,
  }
  changeRecord(keyOf(subjectId), choice)
  return choice
}

/** Until the pupil has chosen, the first textbook counts. */
async function textbookOf(subjectId: number) {
  const { errbookChooseId, errBookChooseTitle = '' } = chosenTextbook(subjectId)
  if (errbookChooseId) return { errbookChooseId, errBookChooseTitle }
  const { data } = await getService.getTextbooks(subjectId)
  return data.length ? chooseTextbook(subjectId, data[0]) : undefined
}

/** The units of the chosen textbook; nothing where the subject has no textbook. */
export async function chosenUnits(subjectId: number) {
  const textbook = await textbookOf(subjectId)
  if (!textbook) return null
  const { data } = await getService.getHomeworkUnit(textbook.errbookChooseId)
  const [title, term] = textbook.errBookChooseTitle.split('_')
  return { title: term ? `${title}  (${term})` : title, units: data }
}
