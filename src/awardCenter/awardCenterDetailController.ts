import { reactive } from 'vue'
import { useAnswer } from '@/common-components/useAnswer'
import { usePage } from '@/core/page'
import { awardDetailService, awardService, type Offer } from './services'

/** One prize, and what the pupil can spend on it. */
export function awardCenterDetailController() {
  const { awardId } = usePage<{ awardId: number }>().data

  return useAnswer(async (): Promise<Offer> => {
    const [{ data: prize }, { data: balance }] = await Promise.all([
      awardDetailService.getAwardDetail(awardId),
      awardService.currentTolvanecoines(),
    ])
    if (!prize) throw new Error('The shop sent an empty record')
    return { prize: reactive(prize), tolvaneCoins: balance?.tolvaneCoins ?? 0 }
  })
}
