import { isRefusal } from '@/core/http'
import { notices } from '@/core/notices'
import { changesOf, isAnsweredHere, isUnsaved, rememberSaved } from './answers'
import { commonModel } from './builders'
import type { Test } from './buildTest'
import { getCurrentFeedbackViewed, questionsOf, revealAnswers } from './groups'
import type { SubmitGroup, SubmitQuestion } from './records'
import { recordOf } from './saving'
import { templateService } from './templateService'
import { keepUnsaved, takeUpUnsaved } from './unsaved'

/** Milliseconds; in less nobody changes from one device to another. */
const FRESH = 60_000

const contentOf = ({ UserResponse, BlankAnswers, OralScore }: SubmitQuestion) =>
  JSON.stringify([UserResponse, BlankAnswers, OralScore])

/** Takes over what is different there, except where an answer given here is newer. */
function takeOver(
  mine: SubmitGroup,
  { Questions, UserTimeSpent, FeedbackViewed, ...result }: SubmitGroup,
  isNewer: (answer: SubmitQuestion) => boolean,
) {
  mine.UserTimeSpent = Math.max(mine.UserTimeSpent, UserTimeSpent)
  if (!mine.Questions.some(isNewer)) {
    Object.assign(mine, result)
    mine.FeedbackViewed ||= FeedbackViewed
  }
  let isNews = false
  for (const [index, answer] of mine.Questions.entries()) {
    if (isNewer(answer) || contentOf(answer) === contentOf(Questions[index])) continue
    Object.assign(answer, Questions[index])
    rememberSaved([answer])()
    isNews = true
  }
  return isNews
}

/**
 * The same test may be open on a tablet and a phone, and every save sends all of it. So a device that was left alone
 * for a while first reads what the server has.
 */
export function otherDevice(test: Test) {
  const { dealData, submitData, item, settings } = test
  const { prepareSubmitData } = settings.model ?? commonModel
  let photographs = submitData.ImageResourceUUIDList
  let seenAt = performance.now()
  let reading: Promise<boolean> | undefined

  const allAnswers = () =>
    submitData.QuestionCategorys.flatMap(({ QuestionGroups }) =>
      QuestionGroups.flatMap(({ Questions }) => Questions),
    )
  const hasOwnPhotographs = () => submitData.ImageResourceUUIDList !== photographs

  /** Whether the pupil has answered anything since this test was opened. */
  const hasOwnAnswers = () => test.hasUploads() || hasOwnPhotographs() || allAnswers().some(isAnsweredHere)

  const hasUnsaved = () => allAnswers().some(isUnsaved)

  const isStale = () => performance.now() - seenAt > FRESH

  /** The screen shows the marks that the answers have. */
  function drawMarks() {
    for (const group of dealData.QuestionGroups) {
      const answers = test.submitGroupOf(group)
      if (!answers) continue
      if (answers.FeedbackViewed && !getCurrentFeedbackViewed(group)) revealAnswers(group)
      for (const [index, question] of questionsOf(group).entries()) {
        question.IsQuestionCorrect = answers.Questions[index].IsQuestionCorrect
      }
    }
  }

  async function read() {
    // What is answered and saved meanwhile may have missed the server's answer.
    const hasChanged = changesOf(allAnswers())
    const isNewer = (answer: SubmitQuestion) => isUnsaved(answer) || hasChanged(answer)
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
        isNews = takeOver(group, QuestionCategorys[category].QuestionGroups[index], isNewer) || isNews
      }
    }
    drawMarks()
    seenAt = performance.now()
    return isNews
  }

  /** Tells whether another device has gone on with the test. */
  async function catchUp() {
    // A correction that is launched again might begin anew.
    if (dealData.Type) return false
    reading ??= read()
      .catch(failure => {
        // What has been handed in may not open any more: the save will hear so.
        if (isRefusal(failure)) return false
        throw failure
      })
      .finally(() => {
        reading = undefined
      })
    return reading
  }

  const record = recordOf(item)
  rememberSaved(allAnswers())()
  if (!test.isReview && !item.isRepeatExam) {
    takeUpUnsaved(record, submitData)
    // What was not taken up is out of date.
    keepUnsaved(record, submitData)
    if (hasUnsaved()) drawMarks()
  }

  return {
    hasOwnAnswers,
    hasUnsaved,
    catchUp,

    /** Call before a save; the returned function says that it has arrived. */
    async prepareSave(isUrgent = false) {
      if (!hasOwnAnswers()) await catchUp()
      // Own answers don't wait for those of others, and an app that goes away has no time.
      else if (isStale() && !(isUrgent && hasUnsaved())) await catchUp().catch(() => {})
      const areSaved = rememberSaved(allAnswers())
      keepUnsaved(record, submitData)
      return () => {
        areSaved()
        keepUnsaved(record, submitData)
        seenAt = performance.now()
      }
    },

    /** The pupil touches this device, or is back at it. Whoever keeps touching it is at no other one. */
    wake() {
      if (!isStale()) seenAt = performance.now()
      // Without a network each touch would bring a notice. The next save reads first, too.
      else if (!notices.offline && !test.isReview && !submitData.IsAssessmentCompleted) {
        catchUp().catch(() => {})
      }
    },
  }
}
