const FIRST = 'pages/startPage'

/** Pages that a page location may ask for; every other location starts the app as usual. */
const ROUTES = new Map([
  ['startPage', FIRST],
  ['detailMessage', 'pages/messageCenter/detailMessage'],
  ['login', 'pages/login'],
  ['taskReport', 'pages/templates/taskReport'],
  ['throughMode', 'pages/throughMode'],
])

const pageAt = (hash: string) => ROUTES.get(/^#\/(\w+)/.exec(hash)?.[1] ?? '')

export const firstPage = (hash: string) => pageAt(hash) ?? FIRST

/** Any other "#/…" address counts as a link that opens the app on a phone. */
export const linkIn = (hash: string) => (/^#\/\w/.test(hash) && !pageAt(hash) ? `app://${hash.slice(2)}` : '')
