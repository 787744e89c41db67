import { shorten } from '@/common-components/filters'
import { root } from '@/core/appState'
import type { Answer } from '@/core/http'
import { type LevelKey, type RankingRow, selfStudyService, type TypeCode } from '../selfStudyService'
import { timeFilter } from '../times'

/** What a ranking is opened with. */
interface GameRanking extends LevelKey {
  levelName: string
}
interface PaperRanking {
  isExam: true
  suitId: number
  suitName: string
}
type StarRanking = { textbookId?: number } | undefined

/** One ranking: what it asks for, and what differs on the screen. */
export interface Board {
  title: string
  /** Heading of the list, if the title doesn't say which ranking it is. */
  label?: string
  /** What a shared link calls it. */
  name: string
  rows(page: number, pageSize: number): Promise<Answer<RankingRow[]>>
  ownRow(): Promise<Answer<RankingRow>>
  /** Beside the stars. */
  factOf(row: RankingRow): string | undefined
  /** How many stars a row has room for; without a limit there is one star and a number. */
  mostStars?: number
  /** In place of the stars of a pupil who hasn't played, or has none. */
  notPlayed: string
  noStars?: string
  shared: Parameters<typeof selfStudyService.generateShareInfo>[0]
}

const GLOBAL = '全球榜'
const GAMES: Record<TypeCode, string> = { MATCHING_WORD: '词汇消消乐', MATCHING_SENTENCE: '连词成句' }
const LEVEL = { label: GLOBAL, mostStars: 3, notPlayed: '本关未闯关' }

const userId = () => root.user?.userId ?? 0

const gameBoard = (level: GameRanking): Board => ({
  ...LEVEL,
  title: level.levelName,
  name: `“${GAMES[level.typeCode]}”${level.levelName}`,
  rows: (page, pageSize) => selfStudyService.getGameTotalRanks(level, page, pageSize),
  ownRow: () => selfStudyService.getGamePersonalTotalRank(level),
  factOf: ({ timeCost }) => timeFilter(timeCost),
  shared: level,
})

const paperBoard = ({ suitId, suitName }: PaperRanking): Board => ({
  ...LEVEL,
  title: shorten(suitName, 8),
  name: `“综合模拟”${suitName}`,
  rows: (page, pageSize) => selfStudyService.getSuitStarRanks(suitId, page, pageSize),
  ownRow: () => selfStudyService.getSuitPersonalTotalRank(suitId, userId()),
  factOf: ({ userTimeSpent }) => userTimeSpent,
  shared: { suitId },
})

const starBoard = (textbook: StarRanking): Board => ({
  title: GLOBAL,
  name: '《Tolvane星球》',
  rows: selfStudyService.getTotalRanks,
  ownRow: () => selfStudyService.getPersonalTotalRank(userId()),
  factOf: ({ lastUpdateDate }) => lastUpdateDate,
  notPlayed: '未闯关',
  noStars: '未获得能力星',
  shared: { textbookId: textbook?.textbookId },
})

export type RankingData = GameRanking | PaperRanking | StarRanking
export const STAR_RANKING = 'pages/selfStudy/rankingList'

export function boardOf({ path, data }: { path: string; data: RankingData }) {
  if (path === STAR_RANKING) return starBoard(data as StarRanking)
  return (data as PaperRanking).isExam ? paperBoard(data as PaperRanking) : gameBoard(data as GameRanking)
}

const BEYOND = '999+'

/** The place beside the pupil's own row; null while the board doesn't know the pupil. */
export const placeOf = ({ rankNum }: RankingRow) => (rankNum === -1 ? BEYOND : rankNum)

export function shareTitle({ name }: Board, rankNum?: number | null) {
  const place = rankNum && rankNum >= 1 && rankNum <= 999 ? rankNum : BEYOND
  return `我在${name}${GLOBAL}中获得第${place}名`
}
