import type { FailureOptions, Platform } from './platform'
import type { App, Settings } from './state'

/** Makes the controls of `Platform` available by http, for flows and developers. */
export function steering(app: App, platform: Platform) {
  const api = app.basePath('/stand-in')

  api.get('/received', c => c.json(platform.received))

  /** The newest codes by phone number. */
  api.get('/codes', c => c.json(Object.fromEntries(platform.state.codes)))

  /** Every save of a test, or of each test only the last one that was taken. */
  api.get('/saves', c => {
    const { saves } = platform.state
    if (c.req.query('last') === undefined) return c.json(saves)
    const taken = saves.filter(({ status }) => status === 200)
    return c.json([
      ...new Map(taken.map(save => [`${save.userName} ${save.endpoint} ${save.test}`, save])).values(),
    ])
  })

  api.post('/fail', async c => {
    const { path, status, ...options } = await c.req.json<{ path: string; status: number } & FailureOptions>()
    platform.fail(path, status, options)
    return c.body(null, 204)
  })

  api.post('/expire', async c => {
    const { access, refresh } = await c.req.json<{ access?: boolean; refresh?: boolean }>()
    if (access) platform.expireTokens()
    if (refresh) platform.expireRefreshTokens()
    return c.body(null, 204)
  })

  api.post('/tokenSeconds', async c => {
    const { seconds } = await c.req.json<{ seconds: number }>()
    platform.state.sessions.seconds = seconds
    return c.body(null, 204)
  })

  api.post('/set', async c => {
    const changes = await c.req.json<Partial<Settings>>()
    const unknown = Object.keys(changes).find(name => !(name in platform.state.settings))
    if (unknown) return c.text(`There is no setting "${unknown}".`, 400)
    Object.assign(platform.state.settings, changes)
    return c.json(platform.state.settings)
  })

  api.post('/reset', c => {
    platform.reset()
    return c.body(null, 204)
  })
}
