import { usePage } from '@/core/page'
import { safeAddress } from '@/core/sanitiser'
import type { Advert } from './startPageService'

interface DetailData {
  data: Advert
  /** Opens the next page, below this one. */
  callback?: () => void
}

/** Shows the advert in full. */
export function startPageDetailController() {
  const { data, callback } = usePage<DetailData>().data
  callback?.()

  return { h5Url: safeAddress(data.h5Url), textDetail: data.messageContent }
}
