import type { QuestionGroup } from '../../src/templates/player/records'
import * as articles from '../templates/articles'
import * as listening from '../templates/listening'
import * as vocabulary from '../templates/vocabulary'

export interface SamplePaper {
  suitId: number
  suitName: string
  cityId: number
  year: number
  suitType: string
  sections: Record<string, QuestionGroup[]>
  /** Every pupil has finished it three days ago, with wrong answers to the questions of these numbers. */
  wrong?: number[]
}

const [MOCK, MIDTERM, FINAL] = ['MOCK_EXAM', 'MIDTERM_EXAM', 'FINAL_EXAM']

/** Kinds of tests; only some of them are papers. */
export const LOOKUPS = [
  { lookupCode: MOCK, lookupValue: '中考模拟', description: 'EXAM_PAPER_SUIT' },
  { lookupCode: 'UNIT_TEST', lookupValue: '单元测验', description: 'HOMEWORK' },
  { lookupCode: MIDTERM, lookupValue: '期中试卷', description: 'EXAM_PAPER_SUIT' },
  { lookupCode: FINAL, lookupValue: '期末试卷', description: 'EXAM_PAPER_SUIT' },
]

export const TAG_HEADERS = [
  { tagHeaderId: 11, tagName: '年级' },
  { tagHeaderId: 12, tagName: '年份' },
]
const YEARS = [2023, 2024, 2025, 2026]
/** The oldest first. */
export const TAG_LINES = YEARS.map(year => ({ tagLineId: year - 1900, tagName: `${year}年` }))

/** By the code of the province; the others have no cities of their own here. */
const CITIES: Record<number, string> = {
  32: '南京市 无锡市 徐州市 常州市 苏州市 南通市 连云港市 淮安市 盐城市 扬州市 镇江市 泰州市 宿迁市',
  33: '杭州市 宁波市 温州市 嘉兴市 湖州市 绍兴市 金华市 衢州市 舟山市 台州市 丽水市',
  44: '广州市 韶关市 深圳市 珠海市 汕头市 佛山市 江门市 湛江市 茂名市',
}
export const citiesOf = (provinceId: number) =>
  (CITIES[provinceId]?.split(' ') ?? []).map((title, index) => ({
    regionId: provinceId * 100 + index + 1,
    title,
    parentId: provinceId,
  }))

export const PROVINCES =
  '11北京市 12天津市 13河北省 14山西省 15内蒙古 21辽宁省 22吉林省 23黑龙江省 31上海市 32江苏省 33浙江省 34安徽省 35福建省 36江西省 37山东省 41河南省 42湖北省 43湖南省 44广东省 45广西 46海南省 50重庆市 51四川省 52贵州省 53云南省 54西藏 61陕西省 62甘肃省 63青海省 64宁夏 65新疆 71台湾省 81香港 82澳门'
    .split(' ')
    .map(text => ({ provinceId: Number(text.slice(0, 2)), province: text.slice(2) }))

const { heardChoices, newClassmate } = listening
const { unitChoices, wordForms } = vocabulary
const PASSAGES = [
  articles.schoolGarden,
  articles.theLostUmbrella,
  articles.threeTrains,
  articles.sundayMarket,
  articles.learningToSwim,
]

const ROWS: [suitName: string, cityId: number, year: number, suitType: string, wrong?: number[]][] = [
  ['南京市中考英语模拟试卷（一）', 3201, 2026, MOCK],
  ['南京市七年级上学期英语期末试卷', 3201, 2026, FINAL, [2, 5, 9]],
  ['南京市七年级上学期英语期中试卷', 3201, 2026, MIDTERM],
  ['南京市中考英语模拟试卷（二）', 3201, 2025, MOCK, [4]],
  ['南京市七年级下学期英语期末试卷', 3201, 2025, FINAL],
  ['南京市七年级下学期英语期中试卷', 3201, 2024, MIDTERM],
  ['南京市中考英语模拟试卷（三）', 3201, 2023, MOCK],
  ['苏州市中考英语模拟试卷', 3205, 2026, MOCK],
  ['杭州市中考英语模拟试卷', 3301, 2026, MOCK],
  ['宁波市七年级上学期英语期末试卷', 3302, 2025, FINAL],
  ['广州市中考英语模拟试卷', 4401, 2025, MOCK],
  ['深圳市七年级上学期英语期中试卷', 4403, 2024, MIDTERM],
]

export const PAPERS = ROWS.map(
  ([suitName, cityId, year, suitType, wrong], index): SamplePaper => ({
    suitId: 7101 + index,
    suitName: `${year}年${suitName}`,
    cityId,
    year,
    suitType,
    wrong,
    sections: {
      听力: index % 2 ? [newClassmate] : heardChoices,
      单项选择: [0, 1, 2, 3].map(step => unitChoices[(index + step) % unitChoices.length]),
      词汇运用: [wordForms[index % wordForms.length]],
      阅读理解: [PASSAGES[index % PASSAGES.length]],
    },
  }),
)
