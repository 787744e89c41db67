import type { Pupil } from '../samplePupils'

/** What a pupil was given or has spent. */
interface Entry {
  /** Seconds since 1970. */
  at: number
  event: string
  amount: number
}

const DAY = 86_400

const KINDS: Record<'coins' | 'experience', { total: number; habits: [string, number][] }> = {
  coins: {
    total: 386,
    habits: [
      ['完成作业', 3],
      ['每日签到', 1],
      ['作业得满分', 5],
      ['完成练习册', 2],
      ['补签', -2],
      ['完成订正', 2],
      ['每日签到', 1],
    ],
  },
  experience: {
    total: 1280,
    habits: [
      ['完成作业', 8],
      ['每日签到', 2],
      ['完成练习册', 5],
      ['完成订正', 6],
      ['每日签到', 2],
      ['朗读得优秀', 10],
    ],
  },
}
type Kind = keyof typeof KINDS

/** A term that ends now, the newest entry first. */
function term(kind: Kind, now: number) {
  const { total, habits } = KINDS[kind]
  const entries: Entry[] = []
  for (let left = total; left > 0; left -= entries[entries.length - 1].amount) {
    const [event, amount] = habits[entries.length % habits.length]
    entries.push({ at: Math.floor(now - entries.length * 0.6 * DAY), event, amount: Math.min(amount, left) })
  }
  return entries
}

/** The coins and the experience of all pupils, entry by entry. Whoever began without a class has none yet. */
export function createPoints(pupils: Pupil[], startedAt: number) {
  const terms = { coins: term('coins', startedAt / 1000), experience: term('experience', startedAt / 1000) }
  const books = new Map(
    pupils.filter(({ user }) => user.classList.length).map(pupil => [pupil, structuredClone(terms)]),
  )
  const entries = (pupil: Pupil, kind: Kind) => books.get(pupil)?.[kind] ?? []

  return {
    entries,
    total: (pupil: Pupil, kind: Kind) => entries(pupil, kind).reduce((sum, { amount }) => sum + amount, 0),
    add(pupil: Pupil, kind: Kind, event: string, amount: number) {
      if (!books.has(pupil)) books.set(pupil, { coins: [], experience: [] })
      entries(pupil, kind).unshift({ at: Math.floor(Date.now() / 1000), event, amount })
    },
  }
}

/** Each level takes 100 points more than the one before. */
export function levelOf(experience: number) {
  let level = 1
  while (experience >= 50 * level * (level + 1)) level++
  return { level, next: 50 * level * (level + 1) }
}
