import { usePage } from '@/core/page'
import { safeAddress } from '@/core/sanitiser'
import type { Advert } from './startPageService'

interface DetailData {
  data: Advert
  /** Puts the page that comes next below this one. */
  callback?: () => void
}

/** Shows the advert in full. */
export function startPageDetailController() {
  const { data, callback } = usePage<DetailData>().data
  callback?.()

  return { h5Url: safeAddress(data.h5Url), textDetail: data.messageContent }
}
