import { watch } from 'vue'
import { listen } from '@/core/broadcast'
import { launch } from '@/core/launch'
import { globalNavigator } from '@/core/navigator'

const CONFIRMATION = 'pages/eduyunBind/confirmLogin'

/**
 * The ticket of a scan login: the first parameter when its name says so, else the second. It stays one value,
 * whatever the link has besides.
 */
export function ticketOf(link: string) {
  const query = link.split('?')[1] ?? ''
  // A plus is a plus here, not a blank.
  const [first, second] = [...new URLSearchParams(query.replaceAll('+', '%2B'))]
  return (first?.[0].includes('ticket') ? first : second)?.[1] ?? ''
}

/** A link of the education cloud opens its page as soon as the login or home stands. */
export function followScanLogin() {
  const isReady = () => globalNavigator.pages.some(({ path }) => ['pages/login', 'pages/home'].includes(path))

  function open() {
    const urlScheme = launch.urlSchemeData
    if (!/[?&][^=&]*ticket/.test(urlScheme) || !isReady()) return
    launch.urlSchemeData = ''
    // Whoever scans again after a ticket has expired sees one page, not two.
    const isOpen = globalNavigator.topPage?.path === CONFIRMATION
    globalNavigator[isOpen ? 'replacePage' : 'pushPage'](CONFIRMATION, { data: { urlScheme } })
  }

  listen('urlSchemeData', open)
  watch(isReady, open)
}
