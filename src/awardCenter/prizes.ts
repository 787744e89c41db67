import { reactive } from 'vue'
import { flip } from '@/common-components/flip'
import { broadcast } from '@/core/broadcast'
import type { Answer, CountedPage } from '@/core/http'
import { globalNavigator } from '@/core/navigator'
import { awardService, type Prize } from './services'

/** Each prize is reactive, so that its heart changes at the tap. */
export const prizesOf = ({ data }: Answer<CountedPage<Prize>>) => data.rows.map(prize => reactive(prize))

/** Puts a prize on the wish list or takes it off, on all open pages. Returns whether the server has agreed. */
export async function changeWish(prize: Prize) {
  const holds = await flip(prize, 'inWishList', isWished =>
    isWished ? awardService.addWishlists({ prizeId: prize.id }) : awardService.removeWishlists(prize.id),
  )
  if (holds) broadcast('update_award', { awardId: prize.id, awardInWishList: prize.inWishList })
  return holds
}

export const goAwardCenterDetail = (awardId: number) =>
  globalNavigator.pushPage('pages/personalCenter/awardCenter/app/awardCenterDetail', { data: { awardId } })
