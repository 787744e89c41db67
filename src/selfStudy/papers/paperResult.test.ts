import { beforeEach, expect, test, vi } from 'vitest'
import { question } from '@/common-components/dialogs/asking'
import * as afterBreak from '@/core/afterBreak'
import { globalNavigator } from '@/core/navigator'
import { usePlatform } from '@/testing/platform'
import { runPage } from '@/testing/runPage'
import { comSimListService, type PaperResult } from './comSimListService'
import { comSimReportTabController } from './comSimReportTabController'
import { comSimResultController } from './comSimResultController'
import { timeBars } from './paperAnalysis'
import { type PaperItem, paperItem } from './paperItem'

const platform = usePlatform()
let item: PaperItem
beforeEach(async () => {
  platform.signIn()
  vi.spyOn(console, 'debug').mockReturnValue()
  const { data } = await comSimListService.getcomSimLists({ cityId: 3201 }, 1, 12)
  item = paperItem(data.rows?.[1] as Parameters<typeof paperItem>[0])
})

test.each([
  ['first', true, 0, 0, false],
  ['first', true, 40, 40, true],
  ['record', false, 80, 76, true],
  ['record', false, 40, undefined, true],
  ['none', false, 76, 76, false],
])('%s: first time %s, %s points after %s', async (outcome, isFirstSubmit, score, maxScore, celebrates) => {
  vi.spyOn(comSimListService, 'resultService').mockResolvedValue({
    status: 200,
    headers: {},
    data: { isFirstSubmit, score, maxScore } as PaperResult,
  })
  const { events, leave } = runPage(comSimResultController, item)
  await vi.waitFor(() => expect(events.outcome).toBe(outcome))
  expect(events.celebrates).toBe(celebrates)
  expect(events.questionResult?.stars).toBe(0)
  leave()
})

test('a paper starts again, but only on another day', async () => {
  const renew = vi.spyOn(afterBreak, 'useAfterBreak')
  const replace = vi.spyOn(globalNavigator, 'replace').mockResolvedValue(null)
  const { events, leave } = runPage(comSimReportTabController, item)
  await events.startAgain()
  expect(replace).not.toHaveBeenCalled()

  await vi.waitFor(() => expect(events.questionResult?.correctNum).toBe(10))
  await events.startAgain()
  expect(replace.mock.calls[0].slice(1)).toEqual(['pages/templates/templateEnglish', { data: item }])

  Object.assign(events.questionResult ?? {}, { isSubmittedToday: true })
  const said = events.startAgain()
  expect(question.value?.text).toBe('今日已练习，请明日再来')
  question.value?.answer(true)
  await said
  expect(replace).toHaveBeenCalledTimes(1)

  platform.fail('/getExercisesScoreInfo', 500)
  renew.mock.lastCall?.[1](true)
  await events.startAgain()
  expect(replace).toHaveBeenCalledTimes(2)
  leave()
})

test.each([
  ['did not come', () => platform.fail('/getExercisesScoreInfo', 500)],
  [
    'is empty',
    () =>
      vi
        .spyOn(comSimListService, 'resultService')
        .mockResolvedValueOnce({ status: 200, headers: {}, data: null as never }),
  ],
])('a result that %s can be asked for again', async (_, spoil) => {
  spoil()
  const { events, leave } = runPage(comSimReportTabController, item)
  await vi.waitFor(() => expect(events.answer.failed).toBe(true))
  await events.answer.ask()
  expect(events.extremes).toEqual({ most: 76.9, least: 76.9 })
  leave()
})

test.each([
  [600, 300, [100, 50]],
  [200, 600, [33, 100]],
  [90, 90, [100, 100]],
  [0, 0, [0, 0]],
])('%s s beside %s s', (mine, average, bars) => expect(timeBars(mine, average)).toEqual(bars))
