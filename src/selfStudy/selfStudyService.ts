import { urlOf } from '@/core/config'
import { http } from '@/core/http'
import type { Sentence } from './games/sentences'
import type { Pool } from './games/words'

export type TypeCode = 'MATCHING_WORD' | 'MATCHING_SENTENCE'

/** One level of a game. */
export interface LevelKey {
  textbookId: number
  typeCode: TypeCode
  levelId: number
}

export interface Textbook {
  textbookId: number
  gradeName: string
  termName: string
  /** "TEST" for one that is not public yet. */
  statusCode?: string
}

export interface TextbookSeries {
  textbookSeriesId: number
  title: string
  homeworkTextbooks: Textbook[]
}

interface TextbookChoice {
  /** Null until the pupil has chosen. */
  homeworkTextbookId: number | null
  homeworkTextbookSeriesId: number
  homeworkTextbookSeriesTitle: string
  textbookTitle: string
}

/** For each game: how many pupils play it, and how many stars the pupil has. */
export interface CountInfo {
  MATCHING_WORD: number
  MATCHING_WORD_SCHEDULE: string
  MATCHING_SENTENCE: number
  MATCHING_SENTENCE_SCHEDULE: string
  SYNTHESIS_SIMULATION: number
  SYNTHESIS_SIMULATION_SCHEDULE: string
  levelCount?: Partial<Record<TypeCode, number>>
}

export interface ReadingTheme {
  articleThemeId: number
  textbookId: number
  chineseName: string
  englishName: string
  unlocked: boolean
  /** What each theme before it has to reach. */
  unlockStarCount: number
  sequenceNum: number
  schedule: string
  totalStarCount: number
  resourceId: string
  statusCode?: string
}

export interface ReadingThemes {
  themes: ReadingTheme[]
  unLockedThemeCount: number
  totalThemeCount: number
  starCount: number
}

export interface GameLevel extends LevelKey {
  levelName: string
  isUnLocked: boolean
  /** False once the pupil has passed it today. */
  isAllowTodayPlay: boolean
  /** What opens it: stars in the level before, and in all levels together. */
  preLevelScore: number
  totalScore: number
  /** Null while nobody has a score. */
  maxScoreUserId?: number | null
  maxScoreUserIconUrl?: string | null
  contentCount: number
  /** Whole seconds: three stars up to the first, one from the second on. */
  minTimeCost: number
  maxTimeCost: number
  /** The best so far, in milliseconds; none until the level was passed. */
  timeCost?: number | null
  starCount?: number | null
}

/** The map of a game. */
export interface GameLevels {
  /** From the top of the map to its foot. */
  level: GameLevel[]
  unlockedCount: number
  allLevelCount: number
}

/** Each game has questions of its own kind. */
export interface GameQuestions {
  matchingWordQuestions?: Pool
  matchingSentenceQuestionList?: Sentence[]
}

export interface CurrentAndNextLevel {
  /** As it stands after the newest attempt; `totalStarCount` counts all levels. */
  bestHistory?: { timeCost: number; starCount: number; totalStarCount: number } | null
  nextLevel: GameLevel | null
}

export interface RankingRow {
  /** -1: beyond what is counted. */
  rankNum: number | null
  userIconUrl: string
  userName: string
  schoolTitle: string
  /** Null for a pupil who hasn't played. */
  starCount: number | null
  timeCost?: number
  userTimeSpent?: string
  lastUpdateDate?: string
}

const address = (path: string, query?: [string, unknown][]) => urlOf('selfStudyBasePath', path, query)

const levelQuery = ({ textbookId, typeCode, levelId }: LevelKey): [string, unknown][] => [
  ['textbookId', textbookId],
  ['typeCode', typeCode],
  ['levelId', levelId],
]

/** Textbooks, games, rankings and reading themes. */
export const selfStudyService = {
  getDefaultBook: (includeTestTextBook: boolean) =>
    http.get<TextbookChoice>(
      address('/textbook/sec/getLastSelectedTextbookV2', [['includeTestTextBook', includeTestTextBook]]),
    ),

  saveDefaultBook: (textbookId: number) =>
    http.put<TextbookChoice>(
      address('/textbook/sec/saveUserLastSelectedTextbook', [['textbookId', textbookId]]),
    ),

  getAllBooks: (includeTestTextBook: boolean) =>
    http.list<TextbookSeries>(
      address('/textbook/sec/selectTextBookSeriesCollection', [['includeTestTextBook', includeTestTextBook]]),
    ),

  /** The series without their textbooks. */
  getTextbooks: (includeTestTextBook: boolean) =>
    http.list(address('/textbook/sec/selectTextbookSeries', [['includeTestTextBook', includeTestTextBook]])),

  getBooks: (textbookSeriesId: number, includeTestTextBook: boolean) =>
    http.list(
      address('/textbook/sec/selectTextbooks', [
        ['textbookSeriesId', textbookSeriesId],
        ['includeTestTextBook', includeTestTextBook],
      ]),
    ),

  getCountNum: (textbookId: number, cityId?: number) =>
    http.get<CountInfo>(
      address('/sec/gameStatistic/totalPerson', [
        ['textbookId', textbookId],
        ['cityId', cityId],
      ]),
      { leftOut: { MATCHING_WORD: 0, MATCHING_SENTENCE: 0, SYNTHESIS_SIMULATION: 0 } },
    ),

  getThemeListData: (textbookId: number, includeTestTheme: boolean) =>
    http.get<ReadingThemes>(
      address('/sec/article/getThemeLists', [
        ['textbookId', textbookId],
        ['includeTestTheme', includeTestTheme],
      ]),
      { leftOut: { unLockedThemeCount: 0, totalThemeCount: 0, starCount: 0 } },
    ),

  getStageData: (textbookId: number, typeCode: TypeCode, cityId?: number) =>
    http.get<GameLevels>(
      address('/sec/playGame/getLevelList', [
        ['textbookId', textbookId],
        ['typeCode', typeCode],
        ['cityId', cityId],
      ]),
      { leftOut: { unlockedCount: 0, allLevelCount: 0 } },
    ),

  getTemplateData: (level: LevelKey) =>
    http.get<GameQuestions>(address('/sec/playGame/getLevelQuestions', levelQuery(level))),

  /** `timeCost` in milliseconds. */
  saveTemplateData: (result: LevelKey & { starCount: number; timeCost: number }) =>
    http.post(address('/sec/playGame/saveUserLevelData'), result),

  getCurrentAndNextLevel: (level: LevelKey) =>
    http.get<CurrentAndNextLevel>(address('/sec/playGame/getCurrAndNextLevel', levelQuery(level))),

  getLevelTop3: (level: LevelKey) =>
    http.get<{ topThreeList?: RankingRow[] }>(
      address('/sec/gameStatistic/getLevelTop3', [...levelQuery(level), ['cityId', '']]),
    ),

  getGameTotalRanks: (level: LevelKey, page: number, pageSize: number) =>
    http.list<RankingRow>(
      address('/sec/gameStatistic/getTotalRanks', [
        ...levelQuery(level),
        ['page', page],
        ['pageSize', pageSize],
      ]),
    ),

  getGamePersonalTotalRank: (level: LevelKey) =>
    http.get<RankingRow>(address('/sec/gameStatistic/getPersonalTotalRank', levelQuery(level))),

  getCityRanks: (level: LevelKey, cityId: number, page: number, pageSize: number) =>
    http.list<RankingRow>(
      address('/sec/gameStatistic/getCityRanks', [
        ...levelQuery(level),
        ['cityId', cityId],
        ['page', page],
        ['pageSize', pageSize],
      ]),
    ),

  getPersonalCityRank: (level: LevelKey, cityId: number) =>
    http.get<RankingRow>(
      address('/sec/gameStatistic/getPersonalCityRank', [...levelQuery(level), ['cityId', cityId]]),
    ),

  getTotalRanks: (page: number, pageSize: number) =>
    http.list<RankingRow>(
      address('/sec/star/getAllStarRanks', [
        ['page', page],
        ['pageSize', pageSize],
      ]),
    ),

  getPersonalTotalRank: (userId: number) =>
    http.get<RankingRow>(address('/sec/star/getPersonalTotalRank', [['userId', userId]])),

  getSuitStarRanks: (suitId: number, page: number, pageSize: number) =>
    http.list<RankingRow>(
      address('/sec/star/getSuitStarRanks', [
        ['suitId', suitId],
        ['page', page],
        ['pageSize', pageSize],
      ]),
    ),

  getSuitPersonalTotalRank: (suitId: number, userId: number) =>
    http.get<RankingRow>(
      address('/sec/star/getSuitPersonalTotalRank', [
        ['suitId', suitId],
        ['userId', userId],
      ]),
    ),

  /** What is not given is sent empty. */
  generateShareInfo: (shared: Partial<LevelKey> & { suitId?: number; levelName?: string }) =>
    http.post<{ _id: string }>(
      address('/sec/preparationShare', [
        ['suitId', shared.suitId],
        ['textbookId', shared.textbookId],
        ['typeCode', shared.typeCode],
        ['levelId', shared.levelId],
        ['cityId', ''],
        ['levelName', shared.levelName],
      ]),
    ),
}
