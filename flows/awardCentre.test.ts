import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp, openHome, PUPIL, platform, readAlert, screenOf, signIn } from './app'

const at = (page: Page, name: string) => screenOf(page, `pages/personalCenter/awardCenter/app/${name}`)

/** A pupil with two classes and 386 coins. */
async function openShop() {
  const page = await openHome()
  const home = screenOf(page, 'pages/home')
  await home.getByRole('tab', { name: '我的' }).tap()
  await home.getByRole('button', { name: 'Tolvane币' }).getByText('386').waitFor()
  await home.getByRole('button', { name: '奖品中心' }).tap()
  const shop = at(page, 'awardCenterNew')
  return { page, home, shop, prize: (name: string) => shop.getByRole('article').filter({ hasText: name }) }
}

async function openMenu(page: Page, entry: string) {
  await at(page, 'awardCenterNew').getByRole('button', { name: '更多' }).tap()
  await page.getByRole('menuitem', { name: entry }).tap()
}

test('coins become a football and a membership', async () => {
  const { page, home, shop, prize } = await openShop()
  await prize('大容量帆布笔袋').getByRole('button', { name: '加入心愿单' }).tap()
  await page.getByText('收藏成功').waitFor()

  await prize('5号训练足球').getByText('库存12').tap()
  const detail = at(page, 'awardCenterDetail')
  await detail.getByRole('button', { name: '立即兑换' }).tap()
  const sheet = detail.getByRole('dialog', { name: '兑换奖品' })
  await sheet.getByRole('button', { name: '增加' }).tap()
  await sheet.getByRole('button', { name: 'Tolvane币不足' }).waitFor()
  await sheet.getByRole('button', { name: '减少' }).tap()
  await sheet.getByRole('button', { name: '请选择班级' }).waitFor()
  await sheet.getByRole('button', { name: '七年级2班' }).tap()
  await sheet.getByRole('button', { name: '确定' }).tap()
  await page.getByText('兑换成功！').waitFor()
  await prize('5号训练足球').getByText('库存11').waitFor()

  await prize('视听说会员30天').getByText('90').tap()
  await detail.getByRole('button', { name: '立即兑换' }).tap()
  await sheet.getByRole('button', { name: '七年级2班' }).tap()
  await sheet.getByRole('button', { name: '确定' }).tap()
  await sheet.locator('.contact-missing').tap()
  const contact = at(page, 'telPhoneNumberDetail')
  await contact.getByPlaceholder('请输入手机号 / QQ号').fill('13800000001')
  await contact.getByRole('button', { name: '提交' }).tap()
  await sheet.getByText('13800000001').waitFor()
  await sheet.getByRole('button', { name: '确定' }).tap()
  await shop.waitFor()

  await openMenu(page, '兑换记录')
  const records = at(page, 'converRecordList').locator('.record')
  await records.first().waitFor()
  expect((await records.allInnerTexts()).slice(0, 2)).toEqual([
    expect.stringMatching(/视听说会员30天.*90 Tolvane币/s),
    expect.stringMatching(/5号训练足球.*240 Tolvane币/s),
  ])
  await page.goBack()

  await openMenu(page, '我的心愿单')
  const wishes = at(page, 'myWishList').getByRole('article')
  await expect.poll(() => wishes.count()).toBe(3)
  for (let left = 2; left >= 0; left--) {
    await wishes.first().getByRole('button', { name: '加入心愿单' }).tap()
    await expect.poll(() => wishes.count()).toBe(left)
  }
  await at(page, 'myWishList').getByText('暂无心愿单~').waitFor()
  await page.goBack()
  await shop.waitFor()
  await page.goBack()
  await home.getByRole('button', { name: 'Tolvane币' }).getByText('56').waitFor()
})

test('an exchange whose answer is lost is found among the records, not made twice', async () => {
  const { page, prize } = await openShop()
  await prize('大容量帆布笔袋').getByText('库存57').tap()
  const detail = at(page, 'awardCenterDetail')
  await detail.getByRole('button', { name: '立即兑换' }).tap()
  const sheet = detail.getByRole('dialog', { name: '兑换奖品' })
  await sheet.getByRole('button', { name: '七年级2班' }).tap()
  await platform.fail('/awards/exchange', 0, { taken: true })
  await sheet.getByRole('button', { name: '确定' }).tap()
  expect(await readAlert(page)).toContain('兑换记录')
  await sheet.getByRole('button', { name: '查看兑换记录' }).tap()
  await at(page, 'converRecordList').getByText('大容量帆布笔袋').waitFor()
  expect(await platform.received('/awards/exchange')).toHaveLength(1)
})

test('a double tap opens the sheet and buys nothing', async () => {
  await platform.set({ advert: 'none' })
  const page = await openApp({ storage: { isAgreeUserInstructionStudent: 'true' } })
  // With one class there is nothing left to choose.
  await signIn(page, { ...PUPIL, username: 'chenyutong' })
  const home = screenOf(page, 'pages/home')
  await home.getByRole('tab', { name: '我的' }).tap()
  await home.getByRole('button', { name: '奖品中心' }).tap()
  await at(page, 'awardCenterNew')
    .getByRole('article')
    .filter({ hasText: '硬壳线圈笔记本' })
    .getByText('25')
    .tap()
  const detail = at(page, 'awardCenterDetail')
  const exchange = detail.getByRole('button', { name: '立即兑换' })
  // Taps don't count while the page comes in.
  await exchange.tap({ trial: true })
  const button = await exchange.boundingBox()
  await page.evaluate(
    async ([x, y]) => {
      for (let tap = 0; tap < 2; tap++) {
        ;(document.elementFromPoint(x, y) as HTMLElement).click()
        // The sheet has just come to rest.
        await new Promise(wait => setTimeout(wait, 260))
      }
    },
    [(button?.x ?? 0) + 20, (button?.y ?? 0) + 20],
  )
  await detail.getByRole('button', { name: '确定' }).waitFor()
  expect(await platform.received('/awards/exchange')).toEqual([])
})
