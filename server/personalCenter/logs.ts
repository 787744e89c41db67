import { type Family, pageOf } from '../state'

/** The logs of the pupil's experience and coins. */
export const logs: Family = (app, state) => {
  const api = app.basePath('/api/award/v1/sec')

  api.get('/getExperienceLog', c => {
    const { total, rows } = pageOf(c, state.points.entries(c.get('pupil'), 'experience'))
    return c.json({
      total,
      rows: rows.map(({ at, event, amount }) => ({
        generatedDate: at,
        experienceName: event,
        experienceValue: amount,
      })),
    })
  })

  api.get('/users/tolvaneCoinsLog', c => {
    const { total, rows } = pageOf(c, state.points.entries(c.get('pupil'), 'coins'))
    return c.json({
      total,
      rows: rows.map(({ at, event, amount }) => ({
        generatedDate: at,
        eventDesc: event,
        tolvaneCoins: amount,
      })),
    })
  })
}
