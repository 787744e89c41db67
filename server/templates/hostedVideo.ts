import type { Family } from '../state'

interface TokenRequest {
  qelPolyvDetailsList: { videoId: string }[]
}

/** The tokens of the outside video service, which allow one playback each. Its script stands under pages/. */
export const hostedVideo: Family = app => {
  let count = 0

  app.post('/api/app-student/v2/sec/polyv/video/getToken', async c => {
    const { qelPolyvDetailsList } = await c.req.json<TokenRequest>()
    return c.json(qelPolyvDetailsList.map(({ videoId }) => ({ token: `${videoId}-${++count}` })))
  })
}
