import { urlOf } from '@/core/config'
import { oneAtATime } from '@/core/doubleTap'
import { type Failure, http } from '@/core/http'
import { usePage } from '@/core/page'

/** Any answer proves the network. Without one the pupil has been told already. */
const isOnline = () =>
  http.get(urlOf('qdPath', '/static_res/pages/StaticPages/url.json', { random: Math.random() })).then(
    () => true,
    ({ status }: Failure) => status !== -1,
  )

/**
 * What a pupil reaches while reading has to arrive: pages are opened, left and finished with a network only.
 * A second tap waits for the first, and nothing follows once the page has gone.
 */
export function useOnlineGate() {
  const newest = usePage().latest()
  return oneAtATime(async (action: () => unknown) => {
    if (await newest(isOnline())) await action()
  })
}
