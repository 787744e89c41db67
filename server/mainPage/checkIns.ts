import type { Pupil } from '../samplePupils'
import type { Family } from '../state'

const WEEK = [1, 2, 3, 4, 5, 6, 7]
/** Days that every sample pupil has missed, as far as they have passed. */
const MISSED = [1, 3]
const PRICE = 2

function weekOf(now: Date) {
  const weekDay = now.getDay() || 7
  const monday = new Date(now.getFullYear(), now.getMonth(), now.getDate() - weekDay + 1)
  const newYear = new Date(monday.getFullYear(), 0, 1)
  const days = Math.round((monday.getTime() - newYear.getTime()) / 86_400_000)
  return { weekYear: monday.getFullYear(), weekNo: Math.floor(days / 7) + 1, weekDay }
}

/** The week in which a pupil checks in day by day, or makes up for a missed day with coins. */
export const checkIns: Family = (app, state) => {
  const api = app.basePath('/api/award/v1/sec')
  const pupils = new Map<Pupil, Set<number>>()

  function checkInsOf(pupil: Pupil) {
    const { weekDay } = weekOf(new Date())
    const done = pupils.get(pupil) ?? new Set(WEEK.filter(day => day < weekDay && !MISSED.includes(day)))
    if (state.settings.checkedIn) done.add(weekDay)
    pupils.set(pupil, done)
    return done
  }

  const record = (pupil: Pupil) => ({
    ...weekOf(new Date()),
    userDatas: WEEK.map(weekDay => ({ weekDay, status: checkInsOf(pupil).has(weekDay) ? 1 : 0 })),
  })

  api.get('/getCheckList', c => c.json(record(c.get('pupil'))))

  api.get('/checkIn', c => {
    const pupil = c.get('pupil')
    const done = checkInsOf(pupil)
    const day = Number(c.req.query('weekDay'))
    const today = weekOf(new Date()).weekDay
    if (day > today || done.has(day)) return c.json({ message: '签到失败！' }, 400)
    if (day < today) {
      if (state.points.total(pupil, 'coins') < PRICE) {
        return c.json({ message: '补签失败！Tolvane币不足，完成作业可获取' }, 400)
      }
      state.points.add(pupil, 'coins', '补签', -PRICE)
    }
    done.add(day)
    if (done.size === WEEK.length) state.points.add(pupil, 'coins', '签到满一周', 10)
    return c.json(record(pupil))
  })
}
