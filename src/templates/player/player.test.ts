import { expect, test, vi } from 'vitest'
import { templateDialog } from '@/common-components/promiseDialogs'
import { root, type User } from '@/core/appState'
import { listen } from '@/core/broadcast'
import { globalNavigator } from '@/core/navigator'
import { notices } from '@/core/notices'
import { openHomework } from '@/testing/openHomework'
import { usePlatform } from '@/testing/platform'
import { setAnswer } from './answers'
import { revealAnswers } from './groups'
import { GroupType } from './records'

const platform = usePlatform()

type Player = Awaited<ReturnType<typeof openHomework>>['player']

/** Answers the question of a one-question group. */
function choose(player: Player, group: number, SortOrder: number) {
  const shown = player.dealData.QuestionGroups[group]
  const answer = player.submitGroupOf(shown)?.Questions[0]
  if (shown.Question && answer)
    setAnswer(shown.Question, answer, { UserResponse: [SortOrder], correct: true })
  return answer
}

const saved = () => platform.state.saves.map(({ payload }) => payload)
const answers = (payload = saved().at(-1)) =>
  payload?.QuestionCategorys.flatMap(({ QuestionGroups }) =>
    QuestionGroups.flatMap(({ Questions }) => Questions.map(({ UserResponse }) => UserResponse[0] ?? null)),
  )

test('a group that is left is saved once, and again only after a change', async () => {
  const { player } = await openHomework(platform, 'Unit 6 单项选择')
  const answer = choose(player, 0, 2)
  player.changeIndexInArticle(1, 0)
  await vi.waitFor(() => expect(answer?.isChange).toBe(false))
  expect(answers()?.slice(0, 2)).toEqual([2, null])
  player.changeIndexInArticle(0, 1)
  player.changeIndexInArticle(1, 0)
  await player.savesSettled()
  expect(saved()).toHaveLength(2)
})

test('an answer that changes while it is being saved is saved again', async () => {
  const { player } = await openHomework(platform, 'Unit 6 单项选择')
  choose(player, 0, 2)
  player.changeIndexInArticle(1, 0)
  const answer = choose(player, 0, 3)
  await player.savesSettled()
  expect(answer?.isChange).toBe(true)
})

test('a failed last check does not count as handed in: the submit that follows arrives', async () => {
  const { player } = await openHomework(platform, 'Unit 6 多项选择')
  for (const group of player.submitData.QuestionCategorys[0].QuestionGroups) group.FeedbackViewed = true
  platform.fail('saveTheAssessmentHomework', 500)
  await expect(player.saveSubmitData(0, 'checkSave')).rejects.toMatchObject({ status: 500 })
  expect(player.submitData.IsAssessmentCompleted).toBe(false)
  await player.saveSubmitData(0, 'submit')
  expect(saved().map(({ IsAssessmentCompleted }) => IsAssessmentCompleted)).toEqual([true])
  await player.saveSubmitData(0, 'submit')
  expect(saved()).toHaveLength(1)
})

test('a plain save behind the completing one does not open the test again', async () => {
  const { player } = await openHomework(platform, 'Unit 6 多项选择')
  const submit = player.saveSubmitData(0, 'submit')
  const late = player.saveSubmitData(0)
  await Promise.all([submit, late])
  expect(saved()).toHaveLength(1)
})

test('answers that waited for a sign-in are not saved in the name of another pupil', async () => {
  root.user = { ubuserId: 1 } as User
  const { player } = await openHomework(platform, 'Unit 6 单项选择')
  platform.fail('saveTheAssessmentHomework', 500)
  const first = player.saveSubmitData(0, 'exitSave')
  const waiting = player.saveSubmitData(0, 'submit')
  root.user = null
  await Promise.all([first, waiting].map(save => expect(save).rejects.toBeDefined()))
  expect(saved()).toEqual([])
})

test('a failed submit lets the time run on', async () => {
  const { player } = await openHomework(platform, 'Unit 6 课后作业')
  expect(player.timer.status).toBe('play')
  platform.fail('saveTheAssessmentHomework', 500)
  const submit = player.saveSubmitData(0, 'submit')
  expect(player.timer.status).toBe('pause')
  await expect(submit).rejects.toBeDefined()
  expect(player.timer.status).toBe('play')
  expect(player.timeArray[0].beginTime).toBeGreaterThan(0)
})

test('a failed exit lets the time run on, but never beyond the player', async () => {
  const { player, leave } = await openHomework(platform, '课堂限时小测')
  const { timer } = player
  platform.fail('saveTheAssessmentHomework', 500, { times: 2 })
  player.exitTemplate()
  templateDialog.clickBtnSure()
  await vi.waitFor(() => expect(notices.alerts).toHaveLength(1))
  expect(timer.status).toBe('play')

  const check = player.saveSubmitData(0, 'checkSave')
  leave()
  await expect(check).rejects.toBeDefined()
  const { countDown } = timer
  await new Promise(resolve => setTimeout(resolve, 1100))
  expect(timer.countDown).toBe(countDown)
})

test('the way back to the instructions of a dictation saves the word', async () => {
  const { player } = await openHomework(platform, 'Unit 6 单项选择')
  const [instructions] = player.dealData.QuestionGroups
  instructions.GroupType = GroupType.dictationPreview
  instructions.QuestionCategorysIndex = undefined
  player.changeIndexInArticle(1, 0)
  choose(player, 1, 3)
  player.changeIndexInArticle(0, 1)
  await player.savesSettled()
  expect(answers()?.slice(0, 2)).toEqual([null, 3])
  expect(notices.alerts).toEqual([])
})

test('nobody leaves without the answers unless told so once', async () => {
  const { player, close } = await openHomework(platform, 'Unit 6 单项选择')
  choose(player, 0, 4)
  platform.fail('saveTheAssessmentHomework', 500)
  player.exitTemplate()
  templateDialog.clickBtnSure()
  await vi.waitFor(() => expect(notices.alerts[0]?.text).toBe('提交失败'))
  expect(close).not.toHaveBeenCalled()
  await vi.waitFor(() => expect(notices.loading).toBe(false))

  player.exitTemplate()
  templateDialog.clickBtnSure()
  await vi.waitFor(() => expect(close).toHaveBeenCalled())
})

test('the list that opened the test hears of it after the last save', async () => {
  const { player, leave } = await openHomework(platform, 'Unit 6 单项选择')
  const heard = vi.fn()
  const end = listen('currentItem', ({ param }) => heard((param as { items: object[] }[])[0].items[0]))
  player.saveSubmitData(0, 'submit')
  leave()
  await vi.waitFor(() => expect(heard).toHaveBeenCalledWith(expect.objectContaining({ statusId: 3 })))
  end()
})

test('the end of the time hands in what is there and shows the result', async () => {
  const { player, page } = await openHomework(platform, '课堂限时小测')
  const replace = vi.spyOn(globalNavigator, 'replace').mockResolvedValue(null)
  choose(player, 0, 1)
  player.timer.over()
  await vi.waitFor(() => expect(templateDialog.state.texts.dialog_sure).toBe('看结果'))
  expect(saved().at(-1)?.IsAssessmentCompleted).toBe(true)
  templateDialog.clickBtnSure()
  await vi.waitFor(() =>
    expect(replace).toHaveBeenCalledWith(page, 'pages/templates/taskReport', {
      data: expect.objectContaining({ prePage: 'exercise' }),
    }),
  )
})

test('clocks and countdown stand while a revealed group is shown', async () => {
  const { player } = await openHomework(platform, 'Unit 6 课后作业')
  revealAnswers(player.dealData.QuestionGroups[1])
  player.changeIndexInArticle(1, 0)
  expect([player.timer.status, player.timeArray[0].beginTime, player.timeArray[1].beginTime]).toEqual([
    'pause',
    0,
    0,
  ])
  player.changeIndexInArticle(0, 1)
  expect(player.timer.status).toBe('play')
  expect(player.timeArray[0].beginTime).toBeGreaterThan(0)
})

test.each([
  ['refused', 'Unit 7 预习（未开放）', '您没有权限，请联系客服'],
  ['unreadable', 'Unit 6 预习（题目缺失）', '数据异常'],
])('a test that is %s closes by itself', async (_, title, text) => {
  await expect(openHomework(platform, title)).rejects.toBeDefined()
  expect(notices.alerts[0].text).toBe(text)
  expect(notices.loading).toBe(false)
})
