import { join } from 'node:path'
import { serveStatic } from '@hono/node-server/serve-static'
import { addressOf, type Family } from './state'

/** What the main server and the outside services publish as plain files, and the documents that name addresses. */
export const staticPages: Family = (app, state) => {
  app.get('/static_res/pages/StaticPages/url.json', c =>
    c.json({ url: addressOf(state, c, '/static_res/pages/customerService/index.html') }),
  )

  const files = serveStatic({ root: join(import.meta.dirname, 'pages') })
  for (const folder of ['static_res', 'app', 'hosted-video', 'vrl']) app.get(`/${folder}/*`, files)
}
