import { nameOf, SCHOOLS } from '../samplePupils'

/** The result of one pupil in a level or a paper. */
export interface Standing {
  userName: string
  schoolTitle: string
  userIconUrl: string
  starCount: number
  seconds: number
}

const SIZE = 136

const seedOf = (board: string) => [...board].reduce((sum, sign) => (sum * 31 + sign.charCodeAt(0)) % 9973, 7)

/** The other pupils of a board, the best first: always the same ones. `pace` multiplies their times. */
export function crowdOf(board: string, pace = 1): Standing[] {
  const seed = seedOf(board)
  const best = 30 + (seed % 20)
  return Array.from({ length: SIZE }, (_, index) => ({
    userName: nameOf(seed + 5 * index),
    schoolTitle: SCHOOLS[(seed + 3 * index) % SCHOOLS.length],
    // Some portraits are gone.
    userIconUrl: index % 5 ? '' : '/resources/image/gone',
    starCount: 3 - Math.floor(index / 60),
    seconds: pace * (best + 2 * index),
  }))
}
