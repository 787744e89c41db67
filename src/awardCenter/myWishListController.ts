import { reactive } from 'vue'
import { usePagedList } from '@/common-components/lists/pagedList'
import { broadcast } from '@/core/broadcast'
import { ignoresTaps } from '@/core/doubleTap'
import { usePage } from '@/core/page'
import { changeWish, prizesOf } from './prizes'
import { awardService, type Prize } from './services'

/** The prizes that the pupil is saving for. */
export function myWishListController() {
  const page = usePage()
  const list = usePagedList<Prize>(
    async (pageNo, pageSize) => prizesOf(await awardService.wishlist({ pageNo, pageSize })),
    ({ id }) => id,
    10,
  )

  page.on('update_wish_list', list.renew)
  // This page also hears its own broadcasts, but its rows have changed before.
  page.on('update_award', ({ awardId, awardInWishList }) => {
    const prize = list.rows.find(({ id }) => id === awardId)
    if (awardInWishList && !prize) list.renew()
    if (!awardInWishList && prize?.inWishList) list.remove(prize, async () => true)
  })
  page.untilGone(() => broadcast('update_wish'))

  return reactive({
    list,

    removeWish: (prize: Prize) =>
      list.remove(prize, async () => {
        const hasLeft = prize.inWishList && (await changeWish(prize))
        // The next card moves into this place, where a double tap would hit it.
        if (hasLeft) ignoresTaps.value = true
        return hasLeft
      }),
  })
}
