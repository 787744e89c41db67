import { beforeEach, expect, test, vi } from 'vitest'
import { broadcast, listen } from '@/core/broadcast'
import { notices } from '@/core/notices'
import { stubPages } from '@/testing/pages'
import { usePlatform } from '@/testing/platform'
import { runPage } from '@/testing/runPage'
import { paths } from '@/testing/seen'
import { awardCenterController } from './awardCenterController'
import { awardCenterDetailController } from './awardCenterDetailController'
import { converRecordListController } from './converRecordListController'
import { myWishListController } from './myWishListController'
import { changeWish } from './prizes'
import { awardDetailService, type ExchangeRequest, type Offer, type Prize } from './services'

const platform = usePlatform()
const open: (() => void)[] = []

beforeEach(() => {
  platform.signIn()
  stubPages()
  vi.spyOn(console, 'debug').mockReturnValue()
  return () => {
    for (const leave of open.splice(0)) leave()
  }
})

function run<Controller>(controller: () => Controller, data?: unknown) {
  const { events, leave } = runPage(controller, data)
  open.push(leave)
  return { events, leave }
}

async function openShop() {
  const { events, leave } = run(awardCenterController)
  await events.list.nextPage()
  return { events, leave, prizeOf: (id: number) => events.list.rows.find(prize => prize.id === id) as Prize }
}

const idle = ({ list }: { list: { busy: boolean } }) => vi.waitFor(() => expect(list.busy).toBe(false))

test('each order begins anew, and only the one by price can be turned round', async () => {
  const { events } = await openShop()
  for (const type of ['default', 'tolvaneCoins', 'tolvaneCoins', 'hot', 'hot', 'tolvaneCoins'] as const) {
    events.setOrderType(type)
  }
  await idle(events)
  const asked = platform
    .sent('/awardsList')
    .map(({ query }) => `${query.orderType} ${query.upOrDown} ${query.page}`)
  expect(asked).toEqual([
    'default down 1',
    'tolvaneCoins down 1',
    'tolvaneCoins up 1',
    'hot down 1',
    'tolvaneCoins down 1',
  ])
  // The answers to the orders before came too late.
  expect(events.list.rows.map(({ requireCoins }) => requireCoins).slice(0, 3)).toEqual([880, 650, 420])
})

test('a heart turns on every page that shows the prize, unless the server refuses', async () => {
  const { events, prizeOf } = await openShop()
  const prize = prizeOf(7004)
  await Promise.all([events.toggleWish(prize), events.toggleWish(prize)])
  expect([prize.inWishList, notices.toast, platform.sent('/addWish').length]).toEqual([true, '收藏成功', 1])

  const { events: detail } = run(awardCenterDetailController, { awardId: 7004 })
  await vi.waitFor(() => expect(detail.data).toBeTruthy())
  const { prize: same } = detail.data as Offer
  platform.fail('/wishlists/7004', 500)
  await changeWish(same)
  expect([same.inWishList, prize.inWishList]).toEqual([true, true])
  await changeWish(same)
  expect([same.inWishList, prize.inWishList]).toEqual([false, false])
})

test('an exchange and a look at the wishes leave the pupil where she was in the shop', async () => {
  const { events, prizeOf } = await openShop()
  while (!events.list.finished) await events.list.nextPage()
  const rows = [...events.list.rows]
  const prize = prizeOf(7005)
  const before = prize.remainingCount
  const request = { prizeId: prize.id, consumeCount: 1, sessionId: 860142 }
  await awardDetailService.studentExchangeAward(request as ExchangeRequest)
  const { leave } = run(myWishListController)
  leave()
  await vi.waitFor(() => expect(prize.remainingCount).toBe(before - 1))
  expect(events.list).toMatchObject({ finished: true, busy: false })
  expect(events.list.rows).toEqual(rows)
})

test('leaving the shop, however it is left, counts the coins anew', async () => {
  const heard = vi.fn()
  const end = listen('refreshCoins', heard)
  const { leave } = await openShop()
  expect(heard).not.toHaveBeenCalled()
  leave()
  expect(heard).toHaveBeenCalledOnce()
  end()
})

test('no wish is passed over while others are taken off', async () => {
  const { events: shop } = await openShop()
  while (!shop.list.finished) await shop.list.nextPage()
  for (const prize of shop.list.rows) if (!prize.inWishList) await shop.toggleWish(prize)

  const { events } = run(myWishListController)
  const { list } = events
  await list.nextPage()
  expect(list.rows).toHaveLength(10)
  const [first] = list.rows
  // A second tap must not put it back.
  await Promise.all([events.removeWish(first), events.removeWish(first), list.nextPage()])
  while (!list.finished) await list.nextPage()
  expect(new Set(list.rows.map(({ id }) => id)).size).toBe(shop.list.rows.length - 1)
  expect(shop.list.rows.filter(({ inWishList }) => !inWishList).map(({ id }) => id)).toEqual([first.id])
})

test('after the last shown wish come those that were not loaded yet', async () => {
  const { events: shop } = await openShop()
  for (const prize of shop.list.rows) if (!prize.inWishList) await shop.toggleWish(prize)
  await shop.list.nextPage()
  await shop.toggleWish(shop.list.rows[10])
  const { events } = run(myWishListController)
  await events.list.nextPage()
  expect(events.list.rows).toHaveLength(10)
  for (const prize of events.list.rows) await events.removeWish(prize)
  expect(events.list.rows).toHaveLength(1)
  await events.removeWish(events.list.rows[0])
  expect(events.list).toMatchObject({ rows: [], finished: true })
})

test('the wish list follows what the pupil does on the page of a prize', async () => {
  const { events } = run(myWishListController)
  const { list } = events
  await list.nextPage()
  const [{ id }] = list.rows
  const { events: detail } = run(awardCenterDetailController, { awardId: id })
  await vi.waitFor(() => expect(detail.data).toBeTruthy())
  const { prize } = detail.data as Offer
  const shown = () => list.rows.some(row => row.id === id)
  await changeWish(prize)
  await vi.waitFor(() => expect(shown()).toBe(false))
  await changeWish(prize)
  await vi.waitFor(() => expect(shown()).toBe(true))
})

test('a prize that has left the shop stays a record; a new exchange joins the records', async () => {
  const { events } = run(converRecordListController)
  await events.list.nextPage()
  const [sold, withdrawn] = events.list.rows
  events.goAwardCenterDetail(withdrawn)
  expect([paths().length, notices.toast]).toEqual([1, '此奖品已下架，无法查看详情'])
  events.goAwardCenterDetail(sold)
  expect(paths()).toHaveLength(2)
  broadcast('update_wish_list')
  await idle(events)
  expect(platform.sent('/exchanged/awards')).toHaveLength(2)
})
