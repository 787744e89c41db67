import { createApp, type VNode } from 'vue'
import type { Page } from '@/core/navigator'
import { pageKey } from '@/core/page'

let lastId = -1

/** Runs a page's controller, without a screen unless `draw` gives one. `leave` ends the page. */
export function runPage<Controller>(
  controller: () => Controller,
  data?: unknown,
  path = 'pages/test',
  draw?: (events: Controller) => VNode | null,
) {
  const page = { id: lastId--, path, data } as Page
  const screen = document.createElement('div')
  let events: Controller | undefined
  const app = createApp({
    setup() {
      const made = controller()
      events = made
      return () => draw?.(made) ?? null
    },
  })
  app.provide(pageKey, page)
  app.mount(screen)
  return { events: events as Controller, page, screen, leave: () => app.unmount() }
}
