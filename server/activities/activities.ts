import { nameOf, SCHOOLS } from '../samplePupils'
import type { Family } from '../state'

const OWN_CLASS = 860142

/** The classes that take part, the best first. */
const classes = Array.from({ length: 150 }, (_, index) => ({
  school_name: SCHOOLS[index % SCHOOLS.length],
  session_name: `七年级${Math.floor(index / SCHOOLS.length) + 1}班`,
  achieving_rate: Math.max(0, 100 - index * 0.35),
}))

/** The class activity of Christmas and New Year: its phase and its lists are files, renewed every night. */
export const activities: Family = app => {
  const files = {
    stage: { stage: 1 },
    billboard: { data: classes },
    session_achievement: { data: classes.slice(0, 25) },
    personal_achievement: {
      data: classes.slice(0, 14).map((row, index) => ({ ...row, user_name: nameOf(3 * index + 1) })),
    },
  }
  for (const [name, content] of Object.entries(files)) {
    app.get(`/static_res/pages/christmas/json/${name}.json`, c => c.json(content))
  }

  app.get('/api/christmas/v1/sec/activity/ranking', c => c.json(files.billboard))

  app.get('/api/christmas/v1/sec/activity/session_achievement', c => {
    const isOwn = Number(c.req.query('sessionId')) === OWN_CLASS
    const place = classes.findIndex(row => row.school_name === SCHOOLS[0] && row.session_name === '七年级2班')
    return c.json({ rank: isOwn ? place + 1 : 0 })
  })
}
