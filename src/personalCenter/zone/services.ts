import { urlOf } from '@/core/config'
import { http } from '@/core/http'

/** What the pupil has earned so far. */
export interface ExpAndCoins {
  totalExp: number
  totalCoins: number
  totalExpLevel: number
  /** Not set on the last level. */
  nextExpLevelMinValue?: number | null
  achievement: number
}

export const getExpAndCoinService = {
  getExpAndCoin: () =>
    http.get<ExpAndCoins>(urlOf('appStudentBasePath', '/sec/getTotalCoinsAndExp'), {
      leftOut: { totalExp: 0, totalCoins: 0, totalExpLevel: 0, achievement: 0 },
    }),
}
