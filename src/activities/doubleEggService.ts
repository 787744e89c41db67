import { urlOf } from '@/core/config'
import { http } from '@/core/http'

export interface ClassRow {
  school_name: string
  session_name: string
}

export interface PupilRow extends ClassRow {
  user_name: string
}

export interface RankingRow extends ClassRow {
  /** How much of the exercises the class has done, in percent. */
  achieving_rate: number
}

/** The files change every night; the random number keeps a cache from answering with yesterday's. */
const file = <T>(name: string) =>
  http.get<T>(urlOf('qdPath', `/static_res/pages/christmas/json/${name}.json?${Math.random()}`))

const rowsOf = async <Row>(name: string) => (await file<{ data?: Row[] }>(name)).data.data ?? []

export const doubleEggService = {
  /** Stage 1: the challenge is running. Any other: it is over, and the awards are decided. */
  getActivityStage: () => file<{ stage: unknown } | ''>('stage'),
  getSessionAchievement: () => rowsOf<ClassRow>('session_achievement'),
  getPersonalAchievement: () => rowsOf<PupilRow>('personal_achievement'),

  /** The best class comes first. */
  getBillBoard: () => rowsOf<RankingRow>('billboard'),
  getClassOrder: (sessionId: number) =>
    http.get<{ rank?: number }>(
      urlOf('qdPath', '/api/christmas/v1/sec/activity/session_achievement', { sessionId }),
    ),
  getActivityRanking: () => http.get(urlOf('qdPath', '/api/christmas/v1/sec/activity/ranking')),
}
