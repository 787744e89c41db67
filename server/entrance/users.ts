import { addressOf, type Family } from '../state'

/** The signed-in pupil and the account's tie to the national education cloud. */
export const users: Family = (app, state) => {
  const api = app.basePath('/api/user-profile/v1/sec')

  api.get('/users', c => c.json(c.get('pupil').user))

  api.post('/eduyun/registration', c => c.json({}))

  api.get('/eduyun/userVerified', c =>
    c.json({
      eduyunVerified: c.get('pupil').user.eduyunVerified,
      url: addressOf(state, c, '/static_res/pages/eduyun/index.html'),
    }),
  )
}
