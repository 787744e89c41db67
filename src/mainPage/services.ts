import { urlOf } from '@/core/config'
import { http } from '@/core/http'

export interface CheckInDay {
  /** 1 is Monday. */
  weekDay: number
  /** 0, which the server may leave out, is not checked in. */
  status?: number
}

/** A week of check-ins; `weekDay` is today. */
export interface CheckInWeek {
  weekYear: number
  weekNo: number
  weekDay: number
  userDatas: CheckInDay[]
}

export const checkInServices = {
  getCheckList: (userId: number) =>
    http.get<CheckInWeek>(urlOf('awardExtendPath', '/sec/getCheckList', { userId })),

  /** Saves, although it is a GET. */
  saveCheckIn: ({ weekYear, weekNo }: CheckInWeek, weekDay: number) =>
    http.get<CheckInWeek>(urlOf('awardExtendPath', '/sec/checkIn', { weekYear, weekDay, weekNo })),
}

export const unreadService = {
  count: () =>
    http.get<{ counts?: number }>(
      urlOf('messageCenterBasePath', '/sec/records/new/count', { roleTypeId: 1, clientType: 2 }),
    ),
}
