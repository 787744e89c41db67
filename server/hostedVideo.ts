import { join } from 'node:path'
import { serveStatic } from '@hono/node-server/serve-static'
import type { Family } from './state'

interface TokenRequest {
  qelPolyvDetailsList: { videoId: string }[]
}

/** The outside video service: its player's script, and the tokens that allow one playback each. */
export const hostedVideo: Family = app => {
  let count = 0

  app.get('/hosted-video/*', serveStatic({ root: join(import.meta.dirname, 'pages') }))

  app.post('/api/app-student/v2/sec/polyv/video/getToken', async c => {
    const { qelPolyvDetailsList } = await c.req.json<TokenRequest>()
    return c.json(qelPolyvDetailsList.map(({ videoId }) => ({ token: `${videoId}-${++count}` })))
  })
}
