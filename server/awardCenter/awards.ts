import type { Context } from 'hono'
import type { Pupil } from '../samplePupils'
import type { Family } from '../state'
import { PRIZES, WITHDRAWN } from './samples'

const FIRST_ID = 7001
const DAY = 86_400

interface Exchange {
  prizeID: number
  prizeName: string
  imgPath: string
  tolvaneCoins: number
  generatedDate: number
}

interface Request {
  prizeId: number
  consumeCount: number
  userContactInfo: string
  sessionId: number
}

/** The shop in which pupils spend their coins. */
export const awards: Family = (app, state) => {
  const api = app.basePath('/api/award/v1/sec')
  const prizes = PRIZES.map((prize, index) => ({ ...prize, id: FIRST_ID + index }))
  const shelves = new Map<Pupil, { wishes: number[]; exchanges: Exchange[] }>()
  type Prize = (typeof prizes)[number]

  const exchangeOf = (
    { id, name, look, requireCoins }: Pick<Prize, 'id' | 'name' | 'look' | 'requireCoins'>,
    count: number,
    at: number,
  ) => ({
    prizeID: id,
    prizeName: name,
    imgPath: `prize-${look}`,
    tolvaneCoins: requireCoins * count,
    generatedDate: Math.floor(at),
  })

  /** Everybody has two wishes, and three prizes from last term. */
  function shelfOf(c: Context) {
    const pupil: Pupil = c.get('pupil')
    const lastTerm = state.startedAt / 1000 - 150 * DAY
    const shelf = shelves.get(pupil) ?? {
      wishes: [prizes[8].id, prizes[2].id],
      exchanges: [prizes[20], { ...WITHDRAWN, id: FIRST_ID - 1 }, prizes[5]].map((prize, index) =>
        exchangeOf(prize, 1, lastTerm - index * 9 * DAY),
      ),
    }
    shelves.set(pupil, shelf)
    return shelf
  }

  function recordOf(c: Context, { look, ...prize }: Prize) {
    return {
      label: '',
      virtual: false,
      ...prize,
      inWishList: shelfOf(c).wishes.includes(prize.id),
      rewardPrizesImgs: [`prize-${look}`, `prize-${look}-scene`].map((imgPath, index) => ({
        imgPath,
        thumbnailPath: imgPath,
        isCover: index === 0 ? 1 : 0,
      })),
    }
  }

  function pageOf<Row>(c: Context, rows: Row[]) {
    const { page, pageNo = page, pageSize } = c.req.query()
    const end = Number(pageNo) * Number(pageSize)
    return { total: rows.length, rows: rows.slice(end - Number(pageSize), end) }
  }

  const find = (id: unknown) => prizes.find(prize => prize.id === Number(id))

  api.get('/awardsList', c => {
    const { orderType, upOrDown } = c.req.query()
    const rows = [...prizes]
    if (orderType === 'hot') rows.sort((a, b) => b.exchangeCount - a.exchangeCount)
    if (orderType === 'tolvaneCoins') rows.sort((a, b) => b.requireCoins - a.requireCoins)
    if (upOrDown === 'up') rows.reverse()
    const { total, rows: shown } = pageOf(c, rows)
    return c.json({ total, rows: shown.map(prize => recordOf(c, prize)) })
  })

  api.get('/getUserWishLists', c => {
    const wished = shelfOf(c).wishes.flatMap(id => find(id) ?? [])
    const { total, rows } = pageOf(c, wished)
    return c.json({ total, rows: rows.map(prize => recordOf(c, prize)) })
  })

  api.on('POST', ['/addWish', '/learner/wishlists'], async c => {
    const { prizeId } = await c.req.json<{ prizeId: number }>()
    const { wishes } = shelfOf(c)
    if (!wishes.includes(prizeId)) wishes.unshift(prizeId)
    return c.json({})
  })

  api.on('DELETE', ['/wishlists/:id', '/learner/wishlists/:id'], c => {
    const shelf = shelfOf(c)
    shelf.wishes = shelf.wishes.filter(id => id !== Number(c.req.param('id')))
    return c.body(null, 204)
  })

  api.get('/awards', c => {
    const prize = find(c.req.query('id'))
    return prize ? c.json(recordOf(c, prize)) : c.json({ message: 'There is no such prize.' }, 404)
  })

  api.post('/learner/awards/exchange', async c => {
    const { prizeId, consumeCount, userContactInfo, sessionId } = await c.req.json<Request>()
    const pupil = c.get('pupil')
    const prize = find(prizeId)
    const refuse = (usrMessage: string) => c.json({ usrMessage }, 400)
    if (!prize) return refuse('此奖品已下架')
    if (!pupil.user.classList.some(({ globalSessionId }) => globalSessionId === sessionId)) {
      return refuse('请选择收件班级')
    }
    if (prize.virtual && !/^\d{5,11}$/.test(userContactInfo)) return refuse('请填写正确的手机号或QQ号')
    if (consumeCount < 1 || consumeCount > prize.remainingCount) return refuse('库存不足，换一件试试吧')
    const price = prize.requireCoins * consumeCount
    if (price > state.points.total(pupil, 'coins')) return refuse('Tolvane币不足')

    state.points.add(pupil, 'coins', `兑换${prize.name}`, -price)
    prize.remainingCount -= consumeCount
    prize.exchangeCount += consumeCount
    shelfOf(c).exchanges.unshift(exchangeOf(prize, consumeCount, Date.now() / 1000))
    return c.json({})
  })

  api.get('/learner/exchanged/awards', c => {
    const { total, rows } = pageOf(c, shelfOf(c).exchanges)
    return c.json({
      total,
      rows: rows.map(row => {
        const prize = find(row.prizeID)
        return { ...row, remainingCount: prize?.remainingCount ?? 0, isDeleted: prize ? 0 : 1 }
      }),
    })
  })

  app.get('/api/user-profile/v1/sec/users/reward', c =>
    c.json({ tolvaneCoins: state.points.total(c.get('pupil'), 'coins') }),
  )
}
