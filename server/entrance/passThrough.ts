import type { Family } from '../state'

/** Finding a pupil and entering the app as that pupil. */
export const passThrough: Family = (app, { pupils, sessions }) => {
  const api = app.basePath('/api/cms-infra/v1/sec')

  api.get('/passthrough/queryUserInfoByLikeName', c => {
    const key = (c.req.query('queryKey') ?? '').trim().toUpperCase()
    const found = pupils.filter(({ user }) => key && `${user.fullName} ${user.username}`.includes(key))
    return c.json(
      found.map(({ user }) => ({
        userId: user.userId,
        userName: user.username,
        firstName: user.fullName,
        classes: user.classList.map(({ grade, className, school }) => ({
          className: `${grade}级${className}`,
          schoolName: school,
        })),
        provinceName: user.provinceName,
        districtName: user.districtName,
        cityName: user.cityName,
      })),
    )
  })

  api.post('/mock/access', async c => {
    const { userId } = await c.req.json<{ userId: number }>()
    const pupil = pupils.find(({ user }) => user.userId === userId)
    if (!pupil) return c.json({ code: '000404' }, 400)
    if (pupil.user.classList.length === 0)
      return c.json({ code: '000000', message: '该学生还没有加入班级' }, 400)
    return c.json(sessions.open(pupil, 'mock'))
  })
}
