import { levelOf } from '../personalCenter/points'
import type { Family } from '../state'

/** What the home page says of a pupil: points and parents. */
export const summaries: Family = (app, state) => {
  app.get('/api/user-profile/v1/sec/users/awardinfos', c => {
    const experienceValue = state.points.total(c.get('pupil'), 'experience')
    const { level, next } = levelOf(experienceValue)
    return c.json({ experienceLevel: level, experienceValue, nextExperienceValue: next })
  })

  app.get('/api/wechat-family/v1/sec/accountBind', c => c.json({ result: state.settings.familyBound }))
  app.get('/api/wechat-family/v1/getTempQRSceneTicket', c =>
    c.json({ ticket: `ticket-${c.req.query('userId')}` }),
  )
}
