/** Pages that a page location may ask for; every other location starts the app as usual. */
const ROUTES: Record<string, string> = {
  startPage: 'pages/startPage',
  detailMessage: 'pages/messageCenter/detailMessage',
  login: 'pages/login',
  taskReport: 'pages/templates/taskReport',
  throughMode: 'pages/throughMode',
}

export const firstPage = (hash: string) => ROUTES[/^#\/(\w+)/.exec(hash)?.[1] ?? ''] ?? ROUTES.startPage
