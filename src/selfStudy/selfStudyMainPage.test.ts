import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { broadcast } from '@/core/broadcast'
import { globalNavigator } from '@/core/navigator'
import { notices } from '@/core/notices'
import { stubPages } from '@/testing/pages'
import { usePlatform } from '@/testing/platform'
import { runPage } from '@/testing/runPage'
import { texts } from '@/testing/seen'
import { selfStudyMainPageController } from './selfStudyMainPageController'
import type { TextbookSeries } from './selfStudyService'

const platform = usePlatform()

let leave = () => {}
let show = () => {}
function openTab() {
  const run = runPage(selfStudyMainPageController)
  leave = run.leave
  show = run.show
  return run.events
}

beforeEach(() => {
  platform.signIn()
  stubPages()
  notices.alerts.splice(0)
})
afterEach(() => leave())

test('a pupil who has never chosen finds the first textbook, until there is a choice', async () => {
  const events = openTab()
  await vi.waitFor(() => expect(events.themeListData).toHaveLength(4))
  expect([events.selectBookText, events.chooseClassBookActive?.textbookId]).toEqual([
    '人教版英语 七年级上册',
    701,
  ])
  await events.chooseTextbook()
  const [, series] = events.allBooks as TextbookSeries[]
  platform.fail('saveUserLastSelectedTextbook', 200, { delay: 50 })
  events.chooseClassBook(series.homeworkTextbooks[0], series)
  await vi.waitFor(() => expect(platform.sent('totalPerson').at(-1)?.query.textbookId).toBe('711'))

  // The tab may be opened again before the choice is saved.
  broadcast('selfStudyTabActive')
  await vi.waitFor(() => expect(platform.sent('getLastSelectedTextbookV2')).toHaveLength(2))
  await vi.waitFor(() => expect(platform.sent('totalPerson')).toHaveLength(3))
  expect(events.selectBookText).toBe('外研版英语（衔接小学三年级起点） 七年级上册')
})

test('the first textbook is found although the server leaves out what is empty', async () => {
  const books = [{ textbookId: 701, gradeName: '七年级' }]
  const series = [{ title: '试用版英语' }, { title: '人教版英语', homeworkTextbooks: books }]
  platform.fail('selectTextBookSeriesCollection', 201, { body: series })
  platform.fail('getThemeLists', 201, { body: { totalThemeCount: 0 } })
  const events = openTab()
  await vi.waitFor(() => expect(events.allThemeListData).toMatchObject({ themes: [] }))
  expect(events.selectBookText).toBe('人教版英语 七年级')
})

test('a choice that is not saved still holds for all of the tab', async () => {
  const events = openTab()
  await vi.waitFor(() => expect(events.totalCountData).toBeDefined())
  const [series] = events.allBooks as TextbookSeries[]
  platform.fail('saveUserLastSelectedTextbook', 500)
  events.chooseClassBook(series.homeworkTextbooks[1], series)
  await vi.waitFor(() => expect(platform.sent('saveUserLastSelectedTextbook')).toHaveLength(1))
  expect(events.selectBookText).toBe('人教版英语 七年级下册')
  events.vocabulary()
  expect(globalNavigator.topPage).toMatchObject({
    path: 'pages/selfStudy/vocabularyEliminate/gameStage',
    data: { textbookId: 702, cityId: 3201, typeCode: 'MATCHING_WORD' },
  })
})

test('another textbook keeps nothing of the one before, whatever becomes of its own data', async () => {
  const events = openTab()
  await vi.waitFor(() => expect(events.totalCountData).toBeDefined())
  await vi.waitFor(() => expect(events.themeListData).toHaveLength(4))
  await events.chooseTextbook()
  const [, series] = events.allBooks as TextbookSeries[]
  platform.fail('totalPerson', 500)
  platform.fail('getThemeLists', 500)
  events.chooseClassBook(series.homeworkTextbooks[0], series)
  expect([events.totalCountData, events.allThemeListData, events.themeListData]).toEqual([
    undefined,
    undefined,
    [],
  ])
  await vi.waitFor(() => expect(events.themesFailed).toBe(true))
  events.refresh()
  await vi.waitFor(() => expect([events.totalCountData, events.allThemeListData]).not.toContain(undefined))
  expect(events.themeListData.map(({ textbookId }) => textbookId)).toEqual([711, 711, 711, 711])
})

test('what is closed says so', async () => {
  const events = openTab()
  await vi.waitFor(() => expect(events.totalCountData).toBeDefined())
  await vi.waitFor(() => expect(events.themeListData).toHaveLength(4))
  if (events.totalCountData) events.totalCountData.levelCount = {}
  events.sentence()
  await events.openTheme({ ...events.themeListData[0], unlocked: false })
  expect(texts()).toEqual(['该游戏下暂无关卡', '该主题尚未解锁'])
  expect(globalNavigator.pages).toHaveLength(1)
})

test('a game opens without its counts, too', async () => {
  platform.fail('totalPerson', 500)
  const events = openTab()
  await vi.waitFor(() => expect(events.themeListData).toHaveLength(4))
  expect(events.totalCountData).toBeUndefined()
  events.sentence()
  expect(globalNavigator.topPage?.path).toBe('pages/selfStudy/vocabularyConnect/gameStage')
})

test('without a network the first visit offers another try, a later one keeps what is there', async () => {
  platform.fail('getLastSelectedTextbookV2', 0)
  const events = openTab()
  show()
  await vi.waitFor(() => expect(events.failed).toBe(true))
  events.init()
  await vi.waitFor(() => expect(events.themeListData).toHaveLength(4))
  platform.fail('getLastSelectedTextbookV2', 500)
  platform.fail('getThemeLists', 500)
  broadcast('selfStudyTabActive')
  broadcast('updateMainPageThemeList')
  await vi.waitFor(() => expect(texts()).toContain('阅读主题数据加载失败，请联系客服'))
  expect([events.failed, events.themeListData.length]).toEqual([false, 4])
})

test('themes that do not come disturb nobody who has gone on to a game', async () => {
  const events = openTab()
  show()
  await vi.waitFor(() => expect(events.themeListData).toHaveLength(4))
  platform.fail('getThemeLists', 500)
  broadcast('updateMainPageThemeList')
  events.vocabulary()
  await vi.waitFor(() => expect(events.themesFailed).toBe(true))
  expect(texts()).toEqual([])
})
