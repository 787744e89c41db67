import type { Family } from './state'

/** The signed-in pupil. */
export const users: Family = app => {
  const api = app.basePath('/api/user-profile/v1/sec')

  api.get('/users', c => c.json(c.get('pupil').user))
}
