import type { Context } from 'hono'
import { accountsIn, membersOf } from '../samplePupils'
import { type Family, pageOf } from '../state'
import { achievementsOf } from './achievements'
import { levelOf } from './points'

/** What a pupil has earned, who is in the class, and what can be changed in the settings. */
export const profile: Family = (app, state) => {
  app.get('/api/app-student/v2/sec/getTotalCoinsAndExp', c => {
    const pupil = c.get('pupil')
    const totalExp = state.points.total(pupil, 'experience')
    const { level, next } = levelOf(totalExp)
    return c.json({
      totalExp,
      totalCoins: state.points.total(pupil, 'coins'),
      totalExpLevel: level,
      nextExpLevelMinValue: next,
      achievement: achievementsOf(state, pupil).filter(({ completed }) => completed).length,
    })
  })

  app.get('/api/app-student/v2/sec/getPersonalInfo', c => c.json(c.get('pupil').user))

  const api = app.basePath('/api/user-profile/v1/sec/users')

  api.get('/sessions', c => c.json(c.get('pupil').user.classList))

  const classAsked = (c: Context) => Number(c.req.query('globalSessionId'))

  api.get('/classStudents', c => c.json(pageOf(c, membersOf(state.pupils, classAsked(c)))))

  api.get('/experience/rank', c =>
    c.json(
      accountsIn(state.pupils, classAsked(c))
        .map(pupil => ({
          fullName: pupil.user.fullName,
          experienceValue: state.points.total(pupil, 'experience'),
        }))
        .sort((one, other) => other.experienceValue - one.experienceValue),
    ),
  )

  api.put('/gender', async c => {
    const { gender } = await c.req.json()
    c.get('pupil').user.gender = gender === 'female' ? 2 : 1
    return c.json({})
  })

  /** A birthday stays as it was first told. */
  api.put('/updataBirth', c => {
    const { user } = c.get('pupil')
    if (user.birth !== null) return c.json({ message: 'The birthday is known.' }, 400)
    user.birth = Number(c.req.query('birth')) * 1000
    return c.json({})
  })
}
