import type { Subject } from '@/common-components/chosenSubjects'
import type { MicroVideo } from '@/common-components/microVideo/microVideos'
import { urlOf } from '@/core/config'
import { http } from '@/core/http'

/** Told after a 404: the video was removed while it was on the screen. */
export const GONE = '该视频未发布或已被删除！'

const PUPIL = 1
const ALL = -1

const address = (path: string, query?: [string, unknown][]) =>
  urlOf('qdPath', `/api/microvideo/v1/sec${path}`, query)

/** A knowledge point. */
export interface Taxonomy {
  taxonomyItemId: number
  title: string
}

/** At most one of these at a time; none shows all videos of the subject. */
export interface VideoFilter {
  taxonomyId?: number
  searchText?: string
  collectFlag?: 1
}

/** `collect` comes only with recommendations; for other videos the collection has to be asked. */
export type VideoRow = MicroVideo & { collect?: boolean }

export interface VideoDetail {
  title: string
  complimentCount: number
  isCompliment: boolean
  collect: boolean
}

export const videoService = {
  getSubjects: () => http.list<Subject>(urlOf('infraBasePath', '/sec/users/subjects', { roleTypeId: PUPIL })),

  getRecommend: (subjectId: number, limit: number) =>
    http.list<VideoRow>(
      address('/videos/recommend', [
        ['subjectId', subjectId],
        ['limit', limit],
      ]),
    ),

  getTaxonomies: (subjectId: number) =>
    http.list<Taxonomy>(
      address('/taxonomys', [
        ['roleTypeId', PUPIL],
        ['subjectId', subjectId],
      ]),
    ),

  getVideoList: (subjectId: number, filter: VideoFilter, page: number, pageSize: number) =>
    http.page<VideoRow>(
      address('/videosOpting', [
        ['roleTypeId', PUPIL],
        ['subjectId', subjectId],
        ['taxonomyId', filter.taxonomyId ?? ALL],
        ...(filter.searchText ? [['searchText', filter.searchText] as [string, string]] : []),
        ['collectFlag', filter.collectFlag ?? ALL],
        ['orderType', 'recent'],
        ['upOrDown', 'down'],
        ['pageNo', page],
        ['pageSize', pageSize],
      ]),
    ),

  getVideoDetail: (microVideoId: number) => http.get<VideoDetail>(address(`/videos/${microVideoId}`)),

  getRecommendList: (microVideoId: number, subjectId: number) =>
    http.list<VideoRow>(address(`/videos/recommend/${microVideoId}/${subjectId}`)),

  /** Counts one more view, although it is a GET. */
  saveWatchAttempt: (microVideoId: number) => http.get(address(`/videos/play/${microVideoId}`)),

  compliment: (microVideoId: number, on: boolean) =>
    on
      ? http.post(address('/videos/compliment'), { microVideoId })
      : http.delete(address(`/videos/compliment/${microVideoId}`)),

  saveSuggestion: (microVideoId: number, commentContent: string) =>
    http.post(address('/videos/comment'), { microVideoId, commentContent }),
}
