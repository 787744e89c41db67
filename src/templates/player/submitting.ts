import { ask, REMINDER } from '@/common-components/dialogs/asking'
import type { LaunchItem } from '@/common-components/homework/launchItem'
import type { Failure } from '@/core/http'
import { globalNavigator } from '@/core/navigator'
import { tellFailure } from '@/core/notices'
import { dropData, report } from '@/core/usage'
import { isAnswered } from './answers'
import { bodyKind, isReadAloud } from './groups'
import { openPhotographs, openReport } from './nextPage'
import { serviceDetails, usePlayer } from './player'
import { GroupType, type SubmitData } from './records'
import { alertSaveFailure, UploadFailed } from './saves/failures'

/** Counts what a pupil would hand in without an answer. Checked groups are done, however empty. */
function countOpen({ QuestionCategorys, ImageResourceUUIDList }: SubmitData, isPhotoComing: boolean) {
  const open = { questions: 0, writings: 0, words: 0, isDictation: false }
  for (const group of QuestionCategorys.flatMap(({ QuestionGroups }) => QuestionGroups)) {
    const { GroupType: type, FeedbackViewed, Questions } = group
    if (FeedbackViewed !== false) continue
    if (type === GroupType.wordDictation) {
      open.isDictation = true
      open.words += Questions.filter(({ IsQuestionCorrect }) => IsQuestionCorrect !== 1).length
    } else if (type === GroupType.writing)
      open.writings += ImageResourceUUIDList?.length || isPhotoComing ? 0 : Questions.length
    else open.questions += Questions.filter(question => !isAnswered(question)).length
  }
  return open
}

const count = (number: number) => `<b>${number}</b>`

/** What the pupil is asked before the test is handed in. A photograph that is on its way goes along. */
export function confirmation(submitData: SubmitData, isPhotoComing = false) {
  const { questions, writings, words, isDictation } = countOpen(submitData, isPhotoComing)
  const openWritings = submitData.WritingTotalScore ? writings : 0
  const final = '提交后就无法修改作答<br>确定要提交吗？'
  if (questions && openWritings) {
    return `你还有${count(questions)}道题,以及${count(openWritings)}道作文题没有做完<br>${final}`
  }
  if (questions) return `你还有${count(questions)}道题没有做完<br>${final}`
  if (openWritings) return `你还有${count(openWritings)}道作文题没有做完<br>${final}`
  if (isDictation) {
    const unheard = words ? `你还有${count(words)}个词没有听<br>` : ''
    return `${unheard}进入拍照上传环节后<br>将无法再查看题目<br><small>快去拍照上传你的答案吧</small>`
  }
  return '提交后就无法修改作答<br><small>确定要提交吗？</small>'
}

/** Once handed in, the test stays without the answers to kinds of questions that only a newer version of the app knows. */
export const updateHint = ({ QuestionCategorys }: SubmitData) =>
  QuestionCategorys.some(({ QuestionGroups }) =>
    QuestionGroups.some(group => !group.Questions.length && !bodyKind(group) && !isReadAloud(group)),
  )
    ? '有些题更新App后才能做<br>'
    : ''

/** Wrong one-question groups of a practice, for which the report finds lessons. */
export const wrongQuestionIds = ({ QuestionCategorys }: SubmitData): LaunchItem['QuestionId'] =>
  QuestionCategorys.flatMap(({ QuestionGroups }) =>
    QuestionGroups.flatMap(({ GroupType: type, Questions }, index) =>
      type === GroupType.vocabulary && Questions[0].IsQuestionCorrect === 0
        ? [{ questId: index + 1, questionId: Questions[0].QuestionId }]
        : [],
    ),
  )

const CORRECTION_REPORT = 'pages/templates/errorCorrection/errorCorrectionReport'

/** Handing in the whole test from the answer sheet, and what follows. */
export function useSubmitting() {
  const player = usePlayer()
  const { submitData, item, page, saves } = player

  /** The first part of a correction leads straight to its practice, which starts this player anew. */
  async function startPractice() {
    const data: LaunchItem = {
      ...item,
      channel: 'errorCorrection',
      prePage: 'correctionIntroduce',
      correctionType: 'INTENSIFYEMEND',
    }
    await page.replaceBy(page.page.path, { data, animation: 'none' })
  }

  async function goOn() {
    if (submitData.isErrorCorrection) {
      const isFirstPart = submitData.errorCorrectionType === 'emend'
      const withPractice = submitData.emendTypeCode === 'ERROR_INTENSIFY_QUESTIONS'
      if (isFirstPart && withPractice && item.correctionType === 'EMEND') return startPractice()
      const { pages, close } = globalNavigator
      const below = pages[pages.indexOf(page.page) - 1]
      const report = await page.replaceBy(CORRECTION_REPORT, { data: item })
      // The report that this correction was started from is out of date.
      if (report && isFirstPart && item.correctionType === 'CONTINUEEMEND') close(below)
    } else if (item.channel === 'errorBook') {
      await openReport(player, { QuestionId: wrongQuestionIds(submitData) })
    } else await openReport(player)
  }

  /** Photographed homework is handed in with its photographs, not here. */
  async function goToPhotos() {
    try {
      await saves.endQuestions(2)
      if (page.isOpen) await openPhotographs(player)
    } catch (failure) {
      alertSaveFailure(failure)
    }
  }

  async function saveAllSubmit() {
    if (item.homeworkType === 'OCR') return goToPhotos()
    try {
      await saves.handIn()
    } catch (failure) {
      if (failure instanceof UploadFailed) return alertSaveFailure(failure)
      return tellFailure(failure, '服务器提交数据失败/(ㄒoㄒ)/~~;', serviceDetails(failure as Failure))
    }
    if (page.isOpen) await goOn()
  }

  function reportSubmission() {
    Object.assign(dropData, {
      action: 'SUBMIT_DATA',
      errorCode: item.channel === 'homework' ? submitData.AssessmentIdString : submitData.AssessmentId,
      actionTime: Date.now(),
    })
    if (item.correctionType !== 'CONTINUEEMEND' && item.correctionType !== 'EMEND') report(dropData)
  }

  async function submit() {
    const isConfirmed = await ask({
      title: REMINDER,
      text: updateHint(submitData) + confirmation(submitData, player.uploads.areMissing()),
      yes: '确定',
      no: '取消',
    })
    if (!isConfirmed) return
    reportSubmission()
    await saveAllSubmit()
  }

  function buttonText() {
    if (item.correctionType === 'EMEND') {
      return item.emendTypeCode === 'ERROR_INTENSIFY_QUESTIONS' ? '下一步：强化练习' : '全部提交'
    }
    return item.homeworkType === 'OCR' ? '拍照上传答案' : '全部提交'
  }

  return { submit, submitBtnContent: buttonText() }
}
