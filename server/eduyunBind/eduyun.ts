import { findPupil, newPupil, type Pupil } from '../samplePupils'
import type { Family } from '../state'

const KNOWN_PUPIL = 'SUNYUHANG'

/** Who scanned: a ticket for an account that the platform knows, and one for a pupil who is new here. */
const TICKETS: Record<string, { eduyunUserName: string; eduyunUserId: string; gender: string }> = {
  'ST-known': { eduyunUserName: '孙宇航', eduyunUserId: 'e-30009', gender: '1' },
  'ST-new': { eduyunUserName: '叶知秋', eduyunUserId: 'e-30077', gender: '2' },
}

/** Sign-ins that come from the national education cloud. */
export const eduyun: Family = (app, { pupils, sessions }) => {
  const api = app.basePath('/api/user-profile/v1/eduyun')
  const bound = new Map<string, Pupil | undefined>([['e-30009', findPupil(pupils, KNOWN_PUPIL)]])

  function signIn(pupil: Pupil) {
    const { token_type, access_token } = sessions.open(pupil, 'Eduyun')
    return { tokenType: token_type, accessToken: access_token }
  }

  api.get('/checkUser', c => {
    const scanned = TICKETS[c.req.query('ticket') ?? '']
    if (!scanned) return c.json({ code: '300006', devMessage: 'The ticket has expired.' }, 400)
    const pupil = bound.get(scanned.eduyunUserId)
    return c.json({ isTNUser: pupil !== undefined, ...scanned, ...(pupil && signIn(pupil)) })
  })

  api.post('/users', async c => {
    const { eduyunUsername, eduyunUserId, gender } = await c.req.json()
    const pupil = newPupil(pupils, {
      firstName: eduyunUsername,
      fullName: eduyunUsername,
      gender: Number(gender),
      eduyunVerified: true,
    })
    bound.set(eduyunUserId, pupil)
    return c.json(signIn(pupil))
  })

  api.post('/users/binding', async c => {
    const { eduyunUserId, username, password } = await c.req.json()
    const pupil = findPupil(pupils, username)
    if (!pupil || pupil.password !== password) return c.json({ code: '300001' }, 400)
    bound.set(eduyunUserId, pupil)
    pupil.user.eduyunVerified = true
    return c.json(signIn(pupil))
  })
}
