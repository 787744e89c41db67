import { userInfomationService } from '@/common-components/userInfomationService'
import { usePage } from '@/core/page'
import { lineOf, useLog } from './logLines'

/** Where the pupil's coins came from and went to. */
export function zoneCoinsController() {
  return {
    totalCoins: usePage<{ totalCoins: number | string }>().data.totalCoins,
    list: useLog(userInfomationService.getTolvanecoins, row =>
      lineOf(row.generatedDate, row.eventDesc, row.tolvaneCoins),
    ),
  }
}
