import { createApp, type VNode } from 'vue'
import { globalNavigator, type Page } from '@/core/navigator'
import { pageKey } from '@/core/page'

let lastId = -1

/**
 * Runs a page's controller, without a screen unless `draw` gives one. `show` puts the page on top of the stack,
 * `leave` ends it.
 */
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
  const stack = globalNavigator.pages as Page[]
  function leave() {
    app.unmount()
    if (stack.includes(page)) stack.splice(stack.indexOf(page), 1)
  }
  return { events: events as Controller, page, screen, leave, show: () => void stack.push(page) }
}
