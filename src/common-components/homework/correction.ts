import { globalNavigator } from '@/core/navigator'
import { keep, readRecord } from '@/core/storedRecord'
import type { LaunchItem } from './launchItem'
import { playerPage } from './playerPage'
import { withTextTwins } from './taskRecords'
import { testResultService } from './testResultService'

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
export const correctionPlayer = ({ subjectId }: LaunchItem) =>
  playerPage({ subjectId }) ?? 'pages/templates/templateMath'

/**
 * Lets the pupil answer the wrong questions of a homework again; opens nothing when the server doesn't say
 * where to begin. `reportBelow` puts the homework's report under the correction, to come back to.
 */
export async function startCorrection(item: LaunchItem, { reportBelow = false } = {}) {
  const answer = await testResultService.getCorrectionType(item).catch(() => null)
  if (!answer) return
  const { type, HomeworkAssessmentEmendUserTracking: record } = answer.data
  const correction: LaunchItem = {
    ...item,
    channel: 'errorCorrection',
    prePage: 'correctionIntroduce',
    correctionType: type,
    HomeworkAssessmentEmendUserTracking: record && withTextTwins(record),
  }
  const first = skipsIntroduction(item) ? correctionPlayer(item) : INTRODUCTION
  const page = await globalNavigator.pushPage(first, { data: correction })
  if (reportBelow && page) {
    await globalNavigator.insertBelow(page, 'pages/templates/taskReport', { data: item })
  }
}
