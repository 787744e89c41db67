import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { answerDialog, openApp, openHome, PUPIL, platform, readAlert, screenOf, signIn } from './app'
import { CENTRE, groupOf, option, PRACTISED } from './player'

const pageOf = (page: Page, name: string) => screenOf(page, `pages/personalCenter/app/${name}`)

/** Taps on one thing after the other of "my zone". */
async function openFromZone(...names: string[]) {
  const page = await openHome({ storage: PRACTISED })
  await screenOf(page, 'pages/home').getByRole('tab', { name: '我的' }).tap()
  for (const name of names) await page.locator('[data-page]:not([inert])').getByRole('button', { name }).tap()
  return page
}

test('the log of a term explains every coin', async () => {
  const page = await openFromZone('386 Tolvane币')
  const coins = pageOf(page, 'zoneCoins')
  await coins.getByText('386').waitFor()
  const rows = coins.locator('tbody tr')
  await rows.first().waitFor()
  while (!(await coins.getByText('全部加载完成').count())) await rows.last().scrollIntoViewIfNeeded()
  const amounts = () => rows.locator('td:last-child').allInnerTexts()
  // The last rows are still being drawn.
  await expect.poll(async () => (await amounts()).reduce((sum, amount) => sum + Number(amount), 0)).toBe(386)
  expect((await amounts()).length).toBeGreaterThan(200)
})

test('a pupil without a class joins one from home, where its homework then stands', async () => {
  const page = await openApp({ storage: { ...PRACTISED, isAgreeUserInstructionStudent: 'true' } })
  await signIn(page, { ...PUPIL, username: 'guoyichen' })
  await readAlert(page)
  await screenOf(page, 'pages/home').getByRole('button', { name: '加入班级' }).tap()
  const joining = pageOf(page, 'addNewClass')
  await joining.getByPlaceholder('请输入新班级老师所给的班级号').fill('420201')
  await joining.getByRole('button', { name: '确定' }).tap()
  await answerDialog(page, '加入')
  await answerDialog(page, '好')
  await screenOf(page, 'pages/home').getByRole('button', { name: 'Unit 6 课后作业' }).waitFor()
})

test('a class joined by its code is among the own ones, and among those of the homework', async () => {
  const page = await openFromZone('设置', '班级', '加入新班')
  const joining = pageOf(page, 'addNewClass')
  await joining.getByPlaceholder('请输入新班级老师所给的班级号').fill(' 420205 ')
  await joining.getByRole('button', { name: '确定' }).tap()
  await page.getByRole('alertdialog').getByText('梧桐路中学七年级数学兴趣班】').waitFor()
  await answerDialog(page, '加入')
  await page.getByRole('alertdialog').getByText('新班级加入成功').waitFor()
  await answerDialog(page, '是')
  await pageOf(page, 'classList').getByRole('button', { name: '七年级数学兴趣班 默认班级' }).tap()
  await pageOf(page, 'midifyClass').getByText('倪小波').waitFor()

  for (const below of ['classList', 'zoneSetting']) {
    await page.goBack()
    await pageOf(page, below).waitFor()
  }
  await page.goBack()
  const home = screenOf(page, 'pages/home')
  await home.getByRole('tab', { name: '首页' }).tap()
  await home.getByRole('button', { name: '作业中心' }).tap()
  await screenOf(page, CENTRE).getByRole('button', { name: '筛选' }).tap()
  await page.getByRole('button', { name: '七年级数学兴趣班', pressed: true }).waitFor()
})

test('a preview opens in the player of its subject and saves nothing', async () => {
  const page = await openFromZone('题目预览', '筛选', '语文', '确定', '《春》课后练习')
  await option(groupOf(page), 'A').tap()
  await page.goBack()
  await pageOf(page, 'subjectPreview').getByRole('button', { name: '《春》课后练习' }).waitFor()
  expect(await platform.received('/save')).toEqual([])
})
