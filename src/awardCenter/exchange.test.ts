import { beforeEach, expect, test, vi } from 'vitest'
import { globalNavigator } from '@/core/navigator'
import { notices } from '@/core/notices'
import { stubPages } from '@/testing/pages'
import { usePlatform } from '@/testing/platform'
import { runPage } from '@/testing/runPage'
import { texts } from '@/testing/seen'
import { awardCenterDetailController } from './awardCenterDetailController'
import type { Offer } from './services'
import { telPhoNumController } from './telPhoNumController'

const platform = usePlatform()
const EXCHANGE = '/learner/awards/exchange'
const [TOY, MEMBERSHIP, NOTEBOOK] = [7001, 7004, 7005]
let leave = () => {}

beforeEach(() => {
  stubPages()
  Object.assign(notices, { alerts: [], toast: '' })
  vi.spyOn(console, 'debug').mockReturnValue()
  return () => leave()
})

/** The second sample pupil has one class, the first two. */
async function openPrize(awardId: number, { coins = 100, pupil = 1 } = {}) {
  const { points } = platform.state
  const buyer = platform.signIn(pupil)
  points.add(buyer, 'coins', '完成作业', coins - points.total(buyer, 'coins'))
  const run = runPage(awardCenterDetailController, { awardId })
  leave = run.leave
  const close = vi.spyOn(globalNavigator, 'close').mockReturnValue()
  await vi.waitFor(() => expect(run.events.offer).toBeTruthy())
  const { sheet } = run.events
  return {
    events: run.events,
    sheet,
    isClosed: () => close.mock.calls.some(([page]) => page.id === run.page.id),
    offer: () => run.events.offer as Offer,
    coins: () => points.total(buyer, 'coins'),
  }
}

function typeNumber(text: string) {
  const { events, leave } = runPage(telPhoNumController)
  events.telphoneNumber = text
  events.finish()
  leave()
}

test('the coins have to suffice for all pieces, and the shop for the count', async () => {
  const { sheet } = await openPrize(NOTEBOOK, { coins: 50 })
  const seen = [sheet.obstacle]
  for (const press of [sheet.addCount, sheet.addCount, sheet.addCount, sheet.subCount]) {
    press()
    seen.push(`${sheet.chooseCount} ${sheet.obstacle}`)
  }
  expect(seen).toEqual(['', '2 ', '3 Tolvane币不足', '3 Tolvane币不足', '2 '])
  expect(notices.toast).toBe('超出剩余库存件数！')
})

test('two quick taps pay once; the prize goes to the chosen class', async () => {
  const { sheet, isClosed, coins } = await openPrize(NOTEBOOK, { pupil: 0 })
  expect(sheet.obstacle).toBe('请选择班级')
  sheet.selectClass = 860177
  sheet.addCount()
  await Promise.all([sheet.exchangeSure(), sheet.exchangeSure()])
  expect(platform.sent(EXCHANGE).map(({ body }) => body)).toEqual([
    {
      roleType: 'learner',
      prizeId: NOTEBOOK,
      consumeCount: 2,
      userContactInfo: '',
      sessionId: 860177,
      sendClass: '七年级英语兴趣班',
      userName: 'NIBBO2027',
      fullName: '倪小波',
      schoolId: 3201,
      schoolName: '梧桐路中学',
    },
  ])
  expect(coins()).toBe(50)
  expect(isClosed()).toBe(true)
  expect(notices.toast).toBe('兑换成功！')
})

test('a virtual prize goes to the number that is shown', async () => {
  const { sheet } = await openPrize(MEMBERSHIP)
  await sheet.exchangeSure()
  expect(sheet.hasInputNum).toBe(true)
  sheet.toInputTel()
  expect(sheet.isOpen).toBe(false)
  typeNumber('')
  expect(sheet).toMatchObject({ isOpen: true, hasInputNum: true })
  typeNumber('138 0000 0002')
  expect(sheet).toMatchObject({ isOpen: true, hasInputNum: false, telPhoneNumber: '13800000002' })
  await sheet.exchangeSure()
  expect(platform.sent(EXCHANGE)).toMatchObject([{ body: { userContactInfo: '13800000002' } }])
})

test('a refused exchange says why, and the pupil may try again', async () => {
  const { sheet, isClosed, offer } = await openPrize(MEMBERSHIP)
  typeNumber('13800000002')
  platform.fail(EXCHANGE, 400, { body: { usrMessage: '库存不足' } })
  await sheet.exchangeSure()
  expect(texts()).toEqual(['库存不足'])
  expect(isClosed()).toBe(false)
  await sheet.exchangeSure()
  expect(isClosed()).toBe(true)
  expect(offer().tolvaneCoins).toBe(100)
})

test('when others were quicker the sheet shows what is left', async () => {
  const { sheet, offer } = await openPrize(NOTEBOOK)
  sheet.addCount()
  sheet.addCount()
  // Another pupil takes two of the three.
  const buyer = platform.state.sessions.open(platform.state.pupils[2])
  await platform.fetch(`https://www.example.test/api/award/v1/sec${EXCHANGE}`, {
    method: 'POST',
    headers: { Authorization: `Bearer ${buyer.access_token}` },
    body: JSON.stringify({ prizeId: NOTEBOOK, consumeCount: 2, sessionId: 860142 }),
  })
  await sheet.exchangeSure()
  expect(texts()).toEqual([expect.stringContaining('库存不足')])
  await vi.waitFor(() => expect(offer().prize.remainingCount).toBe(1))
  expect(sheet.chooseCount).toBe(1)
})

test.each([
  ['no answer', 0],
  ['a gateway that got none', 504],
])('%s: the pupil is led to the records and can not pay twice', async (_, status) => {
  const { sheet, coins } = await openPrize(NOTEBOOK)
  platform.fail(EXCHANGE, status, { taken: true })
  await sheet.exchangeSure()
  expect(texts()).toEqual([expect.stringContaining('兑换记录')])
  expect(sheet.isUnanswered).toBe(true)
  await sheet.exchangeSure()
  expect([platform.sent(EXCHANGE).length, coins()]).toEqual([1, 75])
})

test('without coins or prize the page can be asked again; no coins are coins, too', async () => {
  platform.signIn(13)
  platform.fail('/users/reward', 500)
  const run = runPage(awardCenterDetailController, { awardId: TOY })
  leave = run.leave
  await vi.waitFor(() => expect(run.events.failed).toBe(true))
  await run.events.load()
  expect(run.events).toMatchObject({ failed: false, offer: { tolvaneCoins: 0 } })
})
