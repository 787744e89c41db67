import type { Context } from 'hono'
import type { Family } from '../state'
import { clockText } from '../templates/sittings'
import { crowdOf, type Standing } from './crowd'
import type { SamplePaper } from './paperSamples'
import { findPaper, standingAt } from './papers'

const DAY = 24 * 3_600_000

/** A hundred and more pupils from everywhere, with the one who asks among them. */
export const rankings: Family = (app, state) => {
  const api = app.basePath('/api/self-study/v1/sec')
  let shares = 0

  type Show = (standing: Standing, place: number) => object

  function ranked(board: string, own: Standing | undefined, show: Show) {
    const all = [...crowdOf(board), ...(own ? [own] : [])].sort(
      (one, other) => other.starCount - one.starCount || one.seconds - other.seconds,
    )
    return all.map((standing, index) => {
      const { userName, userIconUrl, schoolTitle, starCount } = standing
      return {
        isOwn: standing === own,
        row: { rankNum: index + 1, userName, userIconUrl, schoolTitle, starCount, ...show(standing, index) },
      }
    })
  }

  function answerPage(c: Context, all: ReturnType<typeof ranked>) {
    const { page, pageSize } = c.req.query()
    const first = (Number(page) - 1) * Number(pageSize)
    return c.json(all.slice(first, first + Number(pageSize)).map(({ row }) => row))
  }

  function answerOwn(c: Context, all: ReturnType<typeof ranked>) {
    const { fullName, profileImagePath, classList } = c.get('pupil').user
    const notPlayed = {
      rankNum: null,
      userName: fullName,
      userIconUrl: profileImagePath,
      schoolTitle: classList[0]?.school ?? '',
      starCount: null,
    }
    return c.json(all.find(({ isOwn }) => isOwn)?.row ?? notPlayed)
  }

  const topThree = (c: Context, all: ReturnType<typeof ranked>) =>
    c.json({ topThreeList: all.slice(0, 3).map(({ row }) => row) })

  function paperBoard(c: Context) {
    const paper = findPaper(c.req.query('suitId')) as SamplePaper
    return ranked(`paper ${paper.suitId}`, standingAt(state, c.get('pupil'), paper), ({ seconds }) => ({
      userTimeSpent: clockText(seconds),
    }))
  }
  api.get('/star/getSuitStarRanks', c => answerPage(c, paperBoard(c)))
  api.get('/star/getSuitPersonalTotalRank', c => answerOwn(c, paperBoard(c)))
  api.get('/star/getSuitTop3', c => topThree(c, paperBoard(c)))

  function gameBoard(c: Context) {
    const { textbookId, typeCode, levelId } = c.req.query()
    return ranked(`${typeCode} ${textbookId} ${levelId}`, undefined, ({ seconds }) => ({
      timeCost: 1000 * seconds + 10 * (seconds % 83),
    }))
  }
  api.get('/gameStatistic/getTotalRanks', c => answerPage(c, gameBoard(c)))
  api.get('/gameStatistic/getPersonalTotalRank', c => answerOwn(c, gameBoard(c)))
  api.get('/gameStatistic/getLevelTop3', c => topThree(c, gameBoard(c)))

  const starBoard = () =>
    ranked('stars', undefined, (_, place) => ({
      starCount: 420 - 3 * place,
      lastUpdateDate: new Date(state.startedAt - ((place * 5) % 9) * DAY).toISOString().slice(0, 10),
    }))
  api.get('/star/getAllStarRanks', c => answerPage(c, starBoard()))
  api.get('/star/getPersonalTotalRank', c => answerOwn(c, starBoard()))

  api.post('/preparationShare', c => c.json({ _id: `share${++shares}` }))
}
