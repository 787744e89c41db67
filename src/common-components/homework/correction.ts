import { globalNavigator } from '@/core/navigator'
import { tellFailure } from '@/core/notices'
import { keep, readRecord } from '@/core/storedRecord'
import { correctionService } from './correctionService'
import type { LaunchItem } from './launchItem'
import { openPlayer } from './playerPage'
import { withTextTwins } from './taskRecords'

const INTRODUCTION = 'pages/templates/errorCorrection/errorCorrectionIntroduce'

/** Belongs to the device: every pupil who signs in on it shares the choice. */
const KEY = 'skipEmendIntroduceStatus'
type Choice = '' | 'noSkip' | 'needSkip'

/** Each kind of correction has its own introduction. */
const FIELDS: Record<string, string> = {
  ERROR_QUESTIONS: 'errorQuestions',
  ERROR_INTENSIFY_QUESTIONS: 'errorIntensifyQuestions',
}

const readChoices = () => readRecord<Record<string, Choice>>(KEY)

const skipsIntroduction = ({ emendTypeCode = '' }: LaunchItem) =>
  readChoices()[FIELDS[emendTypeCode]] === 'needSkip'

export function chooseIntroduction({ emendTypeCode = '' }: LaunchItem, choice: Choice) {
  const choices = { errorQuestions: '', errorIntensifyQuestions: '', ...readChoices() }
  const field = FIELDS[emendTypeCode]
  keep(KEY, JSON.stringify(field ? { ...choices, [field]: choice } : choices))
}

/** Corrections leave out what is spoken, so that the oral player never plays one. */
export const openCorrectionPlayer = <Opened>(
  { subjectId }: LaunchItem,
  open: (player: string) => Promise<Opened>,
) => openPlayer({ subjectId }, open)

/**
 * Asks the server how far the correction of a homework has come. If that fails the pupil is told so, unless `from` is
 * covered or closed by then.
 */
export async function askCorrectionType(item: LaunchItem, from = globalNavigator.topPage) {
  try {
    return await correctionService.getCorrectionType(item)
  } catch (failure) {
    if (from === globalNavigator.topPage) tellFailure(failure, '订正没有打开，请再试一次')
    return null
  }
}

/**
 * Lets the pupil answer the wrong questions of a homework again. `reportBelow` puts the homework's report under
 * the correction, to come back to.
 */
export async function startCorrection(
  item: LaunchItem,
  { reportBelow = false, from = globalNavigator.topPage } = {},
) {
  const answer = await askCorrectionType(item, from)
  if (!answer) return
  const { type, HomeworkAssessmentEmendUserTracking: record } = answer.data
  const correction: LaunchItem = {
    ...item,
    channel: 'errorCorrection',
    prePage: 'correctionIntroduce',
    correctionType: type,
    HomeworkAssessmentEmendUserTracking: record && withTextTwins(record),
  }
  const page = await openCorrectionPlayer(item, player =>
    globalNavigator.pushPage(skipsIntroduction(item) ? player : INTRODUCTION, { data: correction, from }),
  )
  if (reportBelow && page) {
    await globalNavigator.insertBelow(page, 'pages/templates/taskReport', { data: item })
  }
}
