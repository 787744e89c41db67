import { urlOf } from '@/core/config'
import { http } from '@/core/http'
import type { RankingRow } from '../selfStudyService'

/** A mock examination, with the pupil's last result. */
export interface PaperRow {
  suitId: number
  suitName: string
  /** Null until the paper was handed in. */
  score: number | null
  stars: number | null
  /** An outstanding result, for which the three stars shine. */
  isFirstLevel: boolean
  isSubmittedToday: boolean
  isSubmitted: boolean
  /** 3: there is a result. */
  statusId: number
}

interface Question {
  /** 1: right. */
  CorrectResponse: number
}

interface Group {
  GroupType: number
  QuestionTypeId?: number
  QuestionTypeTitle?: string | null
  Questions: Question[]
}

export interface PaperCategory {
  CategoryTitle: string
  QuestionGroups?: Group[] | null
}

/** The pupil's last result on a paper, beside the earlier ones. */
export interface PaperResult {
  score: number
  /** The best and the worst until then. */
  maxScore: number
  minScore: number
  maxScoreTimeSpend: string
  stars: number | null
  isFirstLevel: boolean
  isFirstSubmit: boolean
  isSubmittedToday: boolean
  timeSpent: string
  correctNum: number
  sum: number
  difficulty: number | string
  QuestionCategorys: PaperCategory[] | null
}

/** The pupil's last result on a paper beside those of everybody. */
interface PaperAnalysis {
  wholeLevels: { level: string; count: number }[]
  myLevel: string
  /** In per cent, kind by kind in both lists. */
  myAccuracies: { type: string; accuracy: number }[]
  avgAccuracies: { accuracy: number }[]
  myTotalSecond: number
  avgTotalSecond: number
  myTimeSpend: string
  avgTimeSpend: string
}

/** What is not chosen is sent empty, and stands for all. */
export interface PaperQuery {
  provinceId?: number
  cityId?: number
  yearTagLineId?: number
  suitType?: string
}

interface Province {
  provinceId: number
  province: string
}

interface Region {
  regionId: number
  title: string
}

interface LookupValue {
  lookupCode: string
  lookupValue: string
  description: string
}

const filtersOf = ({ provinceId, cityId, yearTagLineId, suitType }: PaperQuery): [string, unknown][] => [
  ['provinceId', provinceId],
  ['cityId', cityId],
  ['yearTagLineId', yearTagLineId],
  ['suitType', suitType],
]

/** Mock examinations, and what there is to filter them by. */
export const comSimListService = {
  getcomSimLists: (query: PaperQuery, page: number, pageSize: number) =>
    http.page<PaperRow>(
      urlOf('selfStudyBasePath', '/sec/getComprehensiveExercisesList', [
        ...filtersOf(query),
        ['page', page],
        ['pageSize', pageSize],
      ]),
    ),

  getExerProgress: (query: PaperQuery) =>
    http.get<{ proportion: string }>(urlOf('selfStudyBasePath', '/sec/getTheProportion', filtersOf(query))),

  getProvinceLists: () => http.list<Province>(urlOf('infraBasePath', '/sec/getProvinces')),

  getRegionLists: (provinceId: number) =>
    http.page<Region>(urlOf('infraBasePath', '/sec/region/queryDistrictCity', { provinceId })),

  getYearTagId: () =>
    http.list<{ tagHeaderId: number; tagName: string }>(urlOf('cmsRepositoryBasePath', '/sec/listTagHeader')),

  getYearLists: (tagHeaderId: number) =>
    http.list<{ tagLineId: number; tagName: string }>(
      urlOf('cmsRepositoryBasePath', '/sec/listTagLine', { tagHeaderId }),
    ),

  getTypeLists: (lookupType: string) =>
    http.list<LookupValue>(urlOf('cmsRepositoryBasePath', '/sec/listLookupValues', { lookupType })),

  resultService: (suitId: number, userId: number) =>
    http.get<PaperResult>(urlOf('selfStudyBasePath', '/sec/getExercisesScoreInfo', { suitId, userId })),

  getLevelTop3: (suitId: number) =>
    http.get<{ topThreeList: RankingRow[] | null }>(
      urlOf('selfStudyBasePath', '/sec/star/getSuitTop3', { suitId }),
    ),

  getExercisesAnalysis: (suitId: number, userId: number) =>
    http.get<PaperAnalysis>(urlOf('selfStudyBasePath', '/sec/getExercisesAnalysis', { suitId, userId })),
}
