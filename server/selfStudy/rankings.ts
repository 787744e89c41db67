import type { Context } from 'hono'
import type { RankingRow } from '../../src/selfStudy/selfStudyService'
import { type Pupil, SCHOOLS } from '../samplePupils'
import type { Family } from '../state'
import { clockText } from '../templates/sittings'
import { crowdOf, type Standing } from './crowd'
import { bestOf, resultsOf } from './games'
import type { SamplePaper } from './paperSamples'
import { findPaper, paperStars, rivalsAt, standingAt } from './papers'
import { readingStars } from './reading'

const DAY = 24 * 3_600_000
const NANJING = SCHOOLS.slice(0, 2)

const nameTagOf = ({ user }: Pupil) => ({
  userName: user.fullName,
  userIconUrl: user.profileImagePath,
  schoolTitle: user.classList[0]?.school ?? '',
})

/** A hundred and more pupils from everywhere, with the one who asks among them. */
export const rankings: Family = (app, state) => {
  const api = app.basePath('/api/self-study/v1/sec')
  let shares = 0

  /** The three ways in which a ranking is asked for. `show` says what stands beside the stars. */
  function board(
    [pathOfAll, pathOfOwn, pathOfTop]: string[],
    crowdAt: (c: Context) => Standing[],
    ownAt: (c: Context) => Pick<Standing, 'starCount' | 'seconds'> | undefined,
    show: (standing: Standing) => Partial<RankingRow>,
  ) {
    function rank(c: Context) {
      const result = ownAt(c)
      const own = result && { ...nameTagOf(c.get('pupil')), ...result }
      const all = [...crowdAt(c), ...(own ? [own] : [])]
        .sort((one, other) => other.starCount - one.starCount || one.seconds - other.seconds)
        .map(({ seconds, ...standing }, index) => ({
          ...standing,
          ...show({ seconds, ...standing }),
          rankNum: index + 1,
        }))
      return { all, own: all.find(({ userName }) => userName === own?.userName) }
    }

    api.get(pathOfAll, c => {
      const { page, pageSize } = c.req.query()
      const first = (Number(page) - 1) * Number(pageSize)
      return c.json(rank(c).all.slice(first, first + Number(pageSize)))
    })
    api.get(pathOfOwn, c =>
      c.json(rank(c).own ?? { ...nameTagOf(c.get('pupil')), rankNum: null, starCount: null }),
    )
    if (pathOfTop) api.get(pathOfTop, c => c.json({ topThreeList: rank(c).all.slice(0, 3) }))
  }

  const paperOf = (c: Context) => findPaper(c.req.query('suitId')) as SamplePaper
  board(
    ['/star/getSuitStarRanks', '/star/getSuitPersonalTotalRank', '/star/getSuitTop3'],
    c => rivalsAt(paperOf(c)),
    c => standingAt(state, c.get('pupil'), paperOf(c)),
    ({ seconds }) => ({ userTimeSpent: clockText(seconds) }),
  )

  const playersOf = (c: Context) => crowdOf(`${c.req.query('typeCode')} ${c.req.query('levelId')}`)
  const gameBoard = (paths: string[], crowdAt: (c: Context) => Standing[]) =>
    board(
      paths.map(path => `/gameStatistic/${path}`),
      crowdAt,
      c => {
        const { typeCode = '', levelId } = c.req.query()
        const best = bestOf(state, c.get('pupil'), typeCode, Number(levelId))
        return best && { starCount: best.starCount, seconds: best.timeCost / 1000 }
      },
      ({ seconds }) => ({ timeCost: Math.round(1000 * seconds) }),
    )
  gameBoard(['getTotalRanks', 'getPersonalTotalRank', 'getLevelTop3'], playersOf)
  gameBoard(['getCityRanks', 'getPersonalCityRank'], c =>
    playersOf(c).filter(({ schoolTitle }) => NANJING.includes(schoolTitle)),
  )

  board(
    ['/star/getAllStarRanks', '/star/getPersonalTotalRank'],
    () => crowdOf('stars').map((pupil, index) => ({ ...pupil, starCount: 420 - 3 * index })),
    c => {
      const pupil = c.get('pupil')
      const ofGames = resultsOf(state, pupil).reduce((sum, result) => sum + result.starCount, 0)
      return { starCount: ofGames + readingStars(state, pupil) + paperStars(state, pupil), seconds: 0 }
    },
    ({ seconds }) => ({
      lastUpdateDate: new Date(state.startedAt - (seconds % 9) * DAY).toISOString().slice(0, 10),
    }),
  )

  api.post('/preparationShare', c => c.json({ _id: `share${++shares}` }))
}
