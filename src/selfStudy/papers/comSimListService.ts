import { urlOf } from '@/core/config'
import { http } from '@/core/http'
import type { RankingRow } from '../selfStudyService'

/** A mock examination, with what the pupil has made of it. */
export interface PaperRow {
  suitId: number
  suitName: string
  /** Null until the paper was handed in. */
  score: number | null
  stars: number | null
  /** Three stars that shine. */
  isFirstLevel: boolean
  isSubmittedToday: boolean
  isSubmitted: boolean
  /** 3: there is a result. */
  statusId: number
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
    http.get<{ rows: PaperRow[] | null }>(
      urlOf('selfStudyBasePath', '/sec/getComprehensiveExercisesList', [
        ...filtersOf(query),
        ['page', page],
        ['pageSize', pageSize],
      ]),
    ),

  getExerProgress: (query: PaperQuery) =>
    http.get<{ proportion: string }>(urlOf('selfStudyBasePath', '/sec/getTheProportion', filtersOf(query))),

  getProvinceLists: () => http.get<Province[]>(urlOf('infraBasePath', '/sec/getProvinces')),

  getRegionLists: (provinceId: number) =>
    http.get<{ rows: Region[] | null }>(
      urlOf('infraBasePath', '/sec/region/queryDistrictCity', { provinceId }),
    ),

  getYearTagId: () =>
    http.get<{ tagHeaderId: number; tagName: string }[]>(
      urlOf('cmsRepositoryBasePath', '/sec/listTagHeader'),
    ),

  getYearLists: (tagHeaderId: number) =>
    http.get<{ tagLineId: number; tagName: string }[]>(
      urlOf('cmsRepositoryBasePath', '/sec/listTagLine', { tagHeaderId }),
    ),

  getTypeLists: (lookupType: string) =>
    http.get<LookupValue[]>(urlOf('cmsRepositoryBasePath', '/sec/listLookupValues', { lookupType })),

  resultService: <Result>(suitId: number, userId: number) =>
    http.get<Result>(urlOf('selfStudyBasePath', '/sec/getExercisesScoreInfo', { suitId, userId })),

  getLevelTop3: (suitId: number) =>
    http.get<{ topThreeList: RankingRow[] | null }>(
      urlOf('selfStudyBasePath', '/sec/star/getSuitTop3', { suitId }),
    ),

  getExercisesAnalysis: <Analysis>(suitId: number, userId: number) =>
    http.get<Analysis>(urlOf('selfStudyBasePath', '/sec/getExercisesAnalysis', { suitId, userId })),
}
