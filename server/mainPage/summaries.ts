import type { Family } from '../state'

/** What the home page says of a pupil: points and parents. */
export const summaries: Family = (app, state) => {
  app.get('/api/user-profile/v1/sec/users/awardinfos', c =>
    c.json({ experienceLevel: 5, experienceValue: 1280, nextExperienceValue: 1500 }),
  )

  app.get('/api/wechat-family/v1/sec/accountBind', c => c.json({ result: state.settings.familyBound }))
}
