import type { Context } from 'hono'
import type { Family } from '../state'

/** The rows of one page, as all lists of the personal centre come. */
export function pageOf<Row>(c: Context, rows: Row[]) {
  const { page = '1', pageNo = page, pageSize = '10' } = c.req.query()
  const end = Number(pageNo) * Number(pageSize)
  return { total: rows.length, rows: rows.slice(end - Number(pageSize), end) }
}

/** How the pupil came by the experience and the coins. */
export const logs: Family = (app, state) => {
  const api = app.basePath('/api/award/v1/sec')

  api.get('/getExperienceLog', c =>
    c.json(
      pageOf(
        c,
        state.points.entries(c.get('pupil'), 'experience').map(({ at, event, amount }) => ({
          generatedDate: at,
          experienceName: event,
          experienceValue: amount,
        })),
      ),
    ),
  )

  api.get('/users/tolvaneCoinsLog', c =>
    c.json(
      pageOf(
        c,
        state.points
          .entries(c.get('pupil'), 'coins')
          .map(({ at, event, amount }) => ({ generatedDate: at, eventDesc: event, tolvaneCoins: amount })),
      ),
    ),
  )

  app.get('/api/user-profile/v1/sec/users/classStudents', c => {
    const asked = Number(c.req.query('globalSessionId'))
    const mates = state.pupils.filter(({ user }) =>
      user.classList.some(({ globalSessionId }) => globalSessionId === asked),
    )
    return c.json({
      total: mates.length,
      rows: mates.map(({ user: { profileImagePath, fullName, username } }) => ({
        profileImagePath,
        fullName,
        username,
      })),
    })
  })
}
