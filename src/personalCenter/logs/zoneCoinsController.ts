import { userInformationService } from '@/common-components/userInformationService'
import { usePage } from '@/core/page'
import { lineOf, useLog } from './logLines'

/** Where the pupil's coins came from and went to. */
export function zoneCoinsController() {
  return {
    /** "My zone" may not have got it. */
    totalCoins: usePage<{ totalCoins?: number }>().data.totalCoins ?? ' -- ',
    list: useLog(userInformationService.getTolvanecoins, row =>
      lineOf(row.generatedDate, row.eventDesc, row.tolvaneCoins),
    ),
  }
}
