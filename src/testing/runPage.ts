import { type App, createApp, effectScope } from 'vue'
import type { Page } from '@/core/navigator'
import { pageKey } from '@/core/page'

let lastId = -1

/** Runs a page's controller without a screen. `leave` ends the page. */
export function runPage<Controller>(controller: () => Controller, data?: unknown, path = 'pages/test') {
  const page = { id: lastId--, path, data } as Page
  const app: App = createApp({})
  app.provide(pageKey, page)
  const scope = effectScope(true)
  const events = app.runWithContext(() => scope.run(controller)) as Controller
  return { events, page, leave: () => scope.stop() }
}
