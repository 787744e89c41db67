import type { Page } from 'playwright-core'
import { afterAll, beforeEach, expect, test } from 'vitest'
import { openHome, screenOf, serveSources } from './app'
import { answerDialog, CENTRE, groupOf, option, PRACTISED } from './player'

const platform = await serveSources()
beforeEach(() => platform.reset())
afterAll(() => platform.close())

const COINS = 'pages/personalCenter/app/zoneCoins'
const CLASSES = 'pages/personalCenter/app/classList'
const JOINING = 'pages/personalCenter/app/addNewClass'
const PREVIEWS = 'pages/personalCenter/app/subjectPreview'

async function openPage(page: Page, path: string, data?: unknown) {
  await page.evaluate(`import('/src/core/navigator.ts').then(({ globalNavigator }) => {
    globalNavigator.pushPage(${JSON.stringify(path)}, { data: ${JSON.stringify(data)} })
  })`)
  return screenOf(page, path)
}

test('every coin of a term is found again in the log', async () => {
  const page = await openHome({ server: platform })
  const coins = await openPage(page, COINS, { totalCoins: 386 })
  const rows = coins.locator('tbody tr')
  await rows.first().waitFor()
  while (!(await coins.getByText('全部加载完成').count())) await rows.last().scrollIntoViewIfNeeded()
  const amounts = await rows.locator('td:last-child').allInnerTexts()
  expect(amounts.length).toBeGreaterThan(200)
  expect(amounts.reduce((sum, amount) => sum + Number(amount), 0)).toBe(386)
})

test('a class joined by its code is among the own ones, and among those of the homework', async () => {
  const page = await openHome({ server: platform, storage: PRACTISED })
  const classes = await openPage(page, CLASSES)
  await classes.getByRole('button', { name: '七年级2班 默认班级' }).waitFor()
  await classes.getByRole('button', { name: '加入新班' }).tap()
  const joining = screenOf(page, JOINING)
  const press = (name: string) => joining.getByRole('button', { name, exact: true }).tap()
  await joining.getByPlaceholder('请输入新班级老师所给的班级号').fill('420205')
  await press('确定')
  await joining.getByText('【梧桐路中学七年级数学兴趣班】').waitFor()
  await press('加入')
  await joining.getByText('新班级加入成功').waitFor()
  await press('是')
  await classes.getByRole('button', { name: '七年级数学兴趣班 默认班级' }).tap()
  await page.getByText('NIBBO2027').waitFor()

  const centre = await openPage(page, CENTRE)
  await centre.getByRole('button', { name: '筛选' }).tap()
  await centre.getByRole('button', { name: '七年级数学兴趣班', pressed: true }).waitFor()
})

test('a preview opens in the player of its subject and saves nothing', async () => {
  const page = await openHome({ server: platform, storage: PRACTISED })
  const previews = await openPage(page, PREVIEWS)
  await previews.getByRole('button', { name: '筛选' }).tap()
  await previews.getByRole('button', { name: '语文' }).tap()
  await previews.getByRole('button', { name: '确定' }).tap()
  await previews.getByRole('button', { name: '《春》课后练习' }).tap()
  await option(groupOf(page), 'A').tap()
  await page.goBack()
  await answerDialog(page, '确定')
  await previews.getByRole('button', { name: '《春》课后练习' }).waitFor()
  expect(await platform.received('/save')).toEqual([])
})
