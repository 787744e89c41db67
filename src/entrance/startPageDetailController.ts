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

  const h5Url = safeAddress(data.h5Url)
  // A page from the app's own address would otherwise reach the session.
  const isOurs = h5Url.startsWith(location.origin)
  return {
    h5Url,
    textDetail: data.messageContent,
    permissions: `allow-scripts allow-forms allow-popups${isOurs ? '' : ' allow-same-origin'}`,
  }
}
