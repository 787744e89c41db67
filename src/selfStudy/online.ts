import { urlOf } from '@/core/config'
import { oneAtATime } from '@/core/doubleTap'
import { type Failure, http } from '@/core/http'
import { loadingModal } from '@/core/notices'
import { usePage } from '@/core/page'

/** Milliseconds. The file is tiny, so a network that takes longer counts as missing. */
const TIME_LIMIT = 8000

/** Any answer proves the network. Without one the pupil has been told already. */
function isOnline() {
  const address = urlOf('qdPath', '/static_res/pages/StaticPages/url.json', { random: Math.random() })
  return http.get(address, { timeout: TIME_LIMIT }).then(
    () => true,
    ({ status }: Failure) => status !== -1,
  )
}

/**
 * Runs an action only with a network, since progress in reading has to reach the server. Further taps are ignored
 * meanwhile, and nothing follows once the page has closed. Returns whether the action ran.
 */
export function useOnlineGate() {
  const page = usePage()
  const newest = page.latest()
  return oneAtATime(async (action: () => unknown) => {
    const mayPass = await newest(loadingModal.during(isOnline(), page))
    if (mayPass) await action()
    return mayPass
  })
}
