import { findPupil } from '../samplePupils'
import type { Family } from '../state'

const ALLOWED_FAILURES = 5
const LOCK_MINUTES = 15

/** Accounts that never get in, one for each way to be refused. */
const LOCKED_ACCOUNT = 'LIUSIYUAN'
const UNCONFIRMED_ACCOUNT = 'ZHOUMINGXUAN'
const TEACHER_ACCOUNT = 'LINLAOSHI'

/** Token access and renewal. */
export const auth: Family = (app, { pupils, sessions }) => {
  const api = app.basePath('/api/zauth/v1')
  const failures = new Map<string, { count: number; unlockTime: number }>()

  api.post('/token/access', async c => {
    const { username = '', password = '' } = await c.req.json<Record<string, string>>()
    if (username.toUpperCase() === TEACHER_ACCOUNT) return c.json({ error: 'access_denied' }, 403)

    const pupil = findPupil(pupils, username)
    const account = pupil?.user.username ?? ''
    const past = failures.get(account) ?? { count: 0, unlockTime: 0 }
    const unlockTime = account === LOCKED_ACCOUNT ? Date.now() + LOCK_MINUTES * 60_000 : past.unlockTime
    if (unlockTime > Date.now()) return c.json({ code: '01400999', extras: { unlockTime } }, 400)

    if (pupil?.password !== password) {
      const count = past.count + 1
      const locked = { count: 0, unlockTime: Date.now() + LOCK_MINUTES * 60_000 }
      if (pupil) failures.set(account, count < ALLOWED_FAILURES ? { count, unlockTime: 0 } : locked)
      return c.json({ error: 'unauthorized' }, 401)
    }
    if (account === UNCONFIRMED_ACCOUNT) {
      return c.json(
        { error: 'invalid_grant', error_description: 'Authentication failed: not confirmed' },
        400,
      )
    }
    failures.delete(account)
    return c.json(sessions.open(pupil))
  })

  app.get('/api/Login/LogOff', c => c.json({}))

  api.post('/token/refresh', async c => {
    const { refreshToken = '' } = await c.req.json<Record<string, string>>()
    const record = sessions.renew(refreshToken)
    return record ? c.json(record) : c.json({ error: 'invalid_token' }, 401)
  })
}
