import { createApp } from 'vue'
import type { Page } from '@/core/navigator'
import { pageKey } from '@/core/page'

let lastId = -1

/** Runs a page's controller without a screen. `leave` ends the page. */
export function runPage<Controller>(controller: () => Controller, data?: unknown, path = 'pages/test') {
  const page = { id: lastId--, path, data } as Page
  let events: Controller | undefined
  const app = createApp({
    setup() {
      events = controller()
      return () => null
    },
  })
  app.provide(pageKey, page)
  app.mount(document.createElement('div'))
  return { events: events as Controller, page, leave: () => app.unmount() }
}
