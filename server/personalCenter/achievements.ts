import type { Pupil } from '../samplePupils'
import { type Family, pageOf, type State } from '../state'
import { HOMEWORK } from '../templates/samples'

const finished = HOMEWORK.filter(({ wrong }) => wrong)
const flawless = finished.filter(({ wrong }) => !wrong?.length)

type Look = 'homework' | 'reading' | 'listening' | 'speaking' | 'medal' | 'days' | 'repair' | 'maths'

/** What is counted, how far the sample pupils are, and the counts that earn an achievement. */
const SERIES: [name: string, look: Look, text: string, count: number, marks: number[]][] = [
  ['作业之星', 'homework', '完成{}次作业', finished.length, [1, 10, 30, 60, 100]],
  ['满分高手', 'medal', '{}次作业得到满分', flawless.length, [1, 5, 20, 50]],
  ['天天向上', 'days', '累计签到{}天', 41, [3, 7, 30, 100]],
  ['订正能手', 'repair', '完成{}次订正', 14, [1, 10, 30]],
  ['朗读明星', 'speaking', '{}次朗读得到优秀', 9, [1, 10, 50]],
  ['听力达人', 'listening', '完成{}次听力练习', 23, [5, 20, 60]],
  ['阅读之星', 'reading', '读完{}篇短文', 18, [5, 20, 50]],
  ['计算小能手', 'maths', '做对{}道数学题', 163, [50, 200, 500]],
  ['小小作家', 'reading', '写{}篇作文', 2, [1, 5, 10]],
  ['错题克星', 'repair', '重做{}道错题', 1, [200, 500]],
  ['早起小鸟', 'days', '早上8点以前完成{}次作业', 0, [1, 10, 30]],
  ['词汇大王', 'medal', '闯过{}关单词游戏', 2, [10, 50, 200]],
]
const LEVELS = 'ⅠⅡⅢⅣⅤ'
const DAY = 86_400

/** The first steps of every series come first. */
const MARKS = [...LEVELS].flatMap((level, step) =>
  SERIES.flatMap(([name, look, text, count, marks]) =>
    marks[step] ? [{ name: name + level, look, text, count, mark: marks[step], step }] : [],
  ),
)

export function achievementsOf({ points, startedAt }: State, pupil: Pupil) {
  const hasBegun = points.entries(pupil, 'experience').length > 0
  return MARKS.map(({ name, look, text, count, mark, step }, index) => {
    const completedCount = hasBegun ? Math.min(count, mark) : 0
    const completed = completedCount === mark
    return {
      achievementName: name,
      achievementDesc: text.replace('{}', String(mark)),
      achievementImageUrl: `badge-${look}`,
      experienceValue: 10 * (step + 1),
      completedCount,
      totalCount: mark,
      status: completed ? 2 : Math.min(completedCount, 1),
      completed,
      completedTime: completed ? Math.floor(startedAt / 1000) - (100 - 2 * index) * DAY : null,
    }
  })
}

export const achievements: Family = (app, state) => {
  app.get('/api/award/v1/sec/users/achievement', c => {
    const all = achievementsOf(state, c.get('pupil'))
    return c.json(pageOf(c, c.req.query('type') === '2' ? all.filter(({ completed }) => !completed) : all))
  })
}
