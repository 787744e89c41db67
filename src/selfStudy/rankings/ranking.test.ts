import { beforeEach, expect, test, vi } from 'vitest'
import { setGuideFlags } from '@/common-components/guides/guideFlags'
import { notices } from '@/core/notices'
import { canShare, sharePage } from '@/platform/share'
import { usePlatform } from '@/testing/platform'
import { runPage } from '@/testing/runPage'
import { texts } from '@/testing/seen'
import { type StepData, selfStudyReadingService } from '../reading/readingService'
import { type RankingRow, selfStudyService } from '../selfStudyService'
import { boardOf, placeOf, type RankingData, shareTitle } from './boards'
import { rankingController } from './rankingController'

vi.mock('@/platform/share')

const platform = usePlatform()
const LEVEL = 'pages/selfStudy/levelRanking'
const STARS = 'pages/selfStudy/rankingList'
const game = { textbookId: 7, typeCode: 'MATCHING_WORD', levelId: 3, levelName: '第3关' } as const
const paper = { isExam: true, suitId: 7102, suitName: '南京市期末英语试卷' } as const

let leave = () => {}
beforeEach(() => {
  vi.spyOn(console, 'debug').mockReturnValue()
  notices.alerts = []
  setGuideFlags({ rankingList: true })
  platform.signIn()
  return () => leave()
})

function open(path: string, data?: RankingData) {
  const run = runPage(rankingController, data, path)
  leave = run.leave
  return run.events
}

test.each([
  [LEVEL, game, '第3关', 2, '我在“词汇消消乐”第3关全球榜中获得第2名'],
  [LEVEL, { ...game, typeCode: 'MATCHING_SENTENCE' }, '第3关', 999, '我在“连词成句”第3关全球榜中获得第999名'],
  [LEVEL, paper, '南京市期末英语试...', 1000, '我在“综合模拟”南京市期末英语试卷全球榜中获得第999+名'],
  [STARS, undefined, '全球榜', -1, '我在《Tolvane星球》全球榜中获得第999+名'],
  [STARS, { textbookId: 7 }, '全球榜', null, '我在《Tolvane星球》全球榜中获得第999+名'],
] as [string, RankingData, string, number | null, string][])(
  '%s %o is called %s; place %s is shared',
  (path, data, title, rankNum, shared) => {
    const board = boardOf({ path, data })
    expect(board.title).toBe(title)
    expect(shareTitle(board, rankNum)).toBe(shared)
  },
)

test('beside the own row stands its number, and 999+ beyond what is counted', () => {
  const places = [2, 1000, -1, null].map(rankNum => placeOf({ rankNum } as RankingRow))
  expect(places).toEqual([2, 1000, '999+', null])
})

test('the ranking ends with the hundredth, also when a page came at the second try only', async () => {
  const { list } = open(STARS)
  await list.nextPage()
  platform.fail('/getAllStarRanks', 500)
  await list.nextPage()
  expect([list.failed, list.rows.length]).toEqual([true, 20])
  while (!list.finished) await list.nextPage()
  expect(list.rows.map(({ rankNum }) => rankNum)).toEqual(
    Array.from({ length: 100 }, (_, index) => index + 1),
  )
  expect(platform.sent('/getAllStarRanks')).toHaveLength(6)
})

test('the own place can be asked for again, and never keeps the others waiting', async () => {
  platform.fail('/getPersonalTotalRank', 500)
  const events = open(STARS)
  await events.list.nextPage()
  expect(events.list.rows).toHaveLength(20)
  await vi.waitFor(() => expect(events.ownFailed).toBe(true))
  await events.loadOwnRow()
  expect([events.ownFailed, events.ownRow?.userName]).toEqual([false, '倪小波'])
})

test('stars count wherever they were won', async () => {
  const starsOf = async () =>
    (await selfStudyService.getPersonalTotalRank(platform.state.pupils[0].user.userId)).data.starCount ?? 0
  const before = await starsOf()
  const level = { textbookId: 701, articleThemeId: 70101, levelId: 7010102, includeTestTheme: false }
  const result = { articleCorrectPercent: 100, vocabularyTimeCost: 20 }
  await selfStudyReadingService.saveReadingTemplateData(3, level as StepData, result)
  expect((await starsOf()) - before).toBe(3)
})

test('a shared ranking leads to its own page; a refusal is told in the words of the server', async () => {
  vi.mocked(canShare).mockResolvedValue(true)
  const events = open(LEVEL, paper)
  await events.list.nextPage()
  await vi.waitFor(() => expect(events.ownRow?.starCount).toBe(2))
  events.share()
  await events.selfStudyShare('friendCircle')
  expect(platform.sent('/preparationShare')[0].query).toEqual({
    suitId: '7102',
    textbookId: '',
    typeCode: '',
    levelId: '',
    cityId: '',
    levelName: '',
  })
  const [page] = vi.mocked(sharePage).mock.calls[0]
  expect(page.url).toMatch(/\/StudentShare\/www\/#\/selfStudeyShare\?id=share1$/)
  expect(page.title).toContain(`第${events.ownRow?.rankNum}名`)

  platform.fail('/preparationShare', 400, { body: { message: '今天已经分享很多次了' } })
  events.share()
  await events.selfStudyShare('QQ')
  expect(texts()).toEqual(['今天已经分享很多次了'])
  expect(events.isSharing).toBe(false)
})
