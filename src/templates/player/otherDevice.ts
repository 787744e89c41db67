import { isAnsweredHere } from './answers'
import { commonModel } from './builders'
import type { Test } from './buildTest'
import { getCurrentFeedbackViewed, questionsOf, revealAnswers } from './groups'
import type { SubmitGroup, SubmitQuestion } from './records'
import { templateService } from './templateService'

/** Milliseconds; in less nobody changes from one device to another. */
const FRESH = 60_000

const contentOf = ({ UserResponse, BlankAnswers, OralScore }: SubmitQuestion) =>
  JSON.stringify([UserResponse, BlankAnswers, OralScore])

/** Takes over what this device has no answers of its own to. Tells whether there was any. */
function takeOver(mine: SubmitGroup, { Questions, UserTimeSpent, FeedbackViewed, ...result }: SubmitGroup) {
  mine.UserTimeSpent = Math.max(mine.UserTimeSpent, UserTimeSpent)
  if (!mine.Questions.some(isAnsweredHere)) {
    Object.assign(mine, result)
    mine.FeedbackViewed ||= FeedbackViewed
  }
  const changed = mine.Questions.filter(
    (answer, index) => !isAnsweredHere(answer) && contentOf(answer) !== contentOf(Questions[index]),
  )
  for (const answer of changed) Object.assign(answer, Questions[mine.Questions.indexOf(answer)])
  return changed.length > 0
}

/** The same test may be open on a tablet and a phone, and every save sends all of it. */
export function otherDevice(test: Test) {
  const { dealData, submitData, item, settings } = test
  const { prepareSubmitData } = settings.model ?? commonModel
  let photographs = submitData.ImageResourceUUIDList
  let seenAt = performance.now()

  const hasOwnPhotographs = () => submitData.ImageResourceUUIDList !== photographs

  /** Whether the pupil has answered anything since this test was opened. */
  const hasOwnAnswers = () =>
    test.hasUploads() ||
    hasOwnPhotographs() ||
    submitData.QuestionCategorys.some(({ QuestionGroups }) =>
      QuestionGroups.some(({ Questions }) => Questions.some(isAnsweredHere)),
    )

  /** Reads the record anew, and tells whether another device has gone on with it. */
  async function catchUp() {
    // A correction that is launched again might begin anew.
    if (dealData.Type) return false
    const { data } = await templateService.getTestData({ ...item, isRepeatExam: false })
    const { QuestionCategorys, ImageResourceUUIDList } = prepareSubmitData(data, item, settings)
    let isNews = false
    if (!hasOwnPhotographs()) {
      isNews = String(ImageResourceUUIDList) !== String(photographs)
      submitData.ImageResourceUUIDList = ImageResourceUUIDList
      photographs = submitData.ImageResourceUUIDList
    }
    for (const [category, { QuestionGroups }] of submitData.QuestionCategorys.entries()) {
      for (const [index, group] of QuestionGroups.entries()) {
        isNews = takeOver(group, QuestionCategorys[category].QuestionGroups[index]) || isNews
      }
    }
    for (const group of dealData.QuestionGroups) {
      const answers = test.submitGroupOf(group)
      if (!answers) continue
      if (answers.FeedbackViewed && !getCurrentFeedbackViewed(group)) revealAnswers(group)
      for (const [index, question] of questionsOf(group).entries()) {
        question.IsQuestionCorrect = answers.Questions[index].IsQuestionCorrect
      }
    }
    agrees()
    return isNews
  }

  /** The server has what this device has. */
  function agrees() {
    seenAt = performance.now()
  }

  return {
    hasOwnAnswers,
    catchUp,
    agrees,
    /** An app that goes away has no time to ask, unless it has nothing to say. */
    mayHaveMissed: (isUrgent = false) =>
      !hasOwnAnswers() || (!isUrgent && performance.now() - seenAt > FRESH),
  }
}
