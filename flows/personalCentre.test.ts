import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import {
  answerDialog,
  openApp,
  openHome,
  PUPIL,
  platform,
  readAlert,
  screenOf,
  seePupil,
  signIn,
  signOut,
} from './app'
import { CENTRE, groupOf, open, PRACTISED } from './player'

const centre = (page: Page, name: string) => screenOf(page, `pages/personalCenter/app/${name}`)
const isTinted = (page: Page) => page.locator('#eyeProtectMode').evaluate(tint => tint.className === 'tinted')

async function openSettings(page: Page) {
  await screenOf(page, 'pages/home').getByRole('tab', { name: '我的' }).tap()
  await screenOf(page, 'pages/home').getByRole('button', { name: '设置' }).tap()
  const settings = centre(page, 'zoneSetting')
  await settings.waitFor()
  return settings
}

test('what one pupil has set and sent is gone for the next; only the letters stay as they are', async () => {
  const page = await openHome({ storage: PRACTISED })
  const home = screenOf(page, 'pages/home')
  await seePupil(page, '倪小波')
  await home.getByText('梧桐路中学 七年级2班').waitFor()
  for (const name of [/^1280\s*经验值$/, /^\d+\s*Tolvane币$/, /^\d+\s*成就$/]) {
    await home.getByRole('button', { name }).waitFor()
  }
  await home.getByLabel('护眼模式').tap()
  await expect.poll(() => isTinted(page)).toBe(true)

  const settings = await openSettings(page)
  await settings.getByRole('button', { name: '题目字号 标准' }).tap()
  await centre(page, 'changeFontSize').getByRole('button', { name: '特大' }).tap()
  await page.goBack()
  await settings.getByRole('button', { name: '题目字号 特大' }).waitFor()
  await page.goBack()
  await home.getByRole('tab', { name: '首页' }).tap()
  await open(page, 'Unit 6 单项选择')
  const letters = groupOf(page).locator('.question')
  expect(await letters.evaluate(question => getComputedStyle(question).fontSize)).toBe('21px')
  await page.goBack()
  await answerDialog(page, '确定')
  await screenOf(page, CENTRE).waitFor()
  await page.goBack()

  await signOut(page)
  const login = screenOf(page, 'pages/login')
  await expect.poll(() => login.getByPlaceholder('账号/已绑定手机号').inputValue()).toBe(PUPIL.username)
  expect(await login.getByPlaceholder('输入密码').inputValue()).toBe('')
  expect(await isTinted(page)).toBe(false)
  const left = await page.evaluate(() => [...Object.keys(localStorage), ...Object.keys(sessionStorage)])
  expect(left.filter(key => /token|userid|modelIdentity|isShowEyeProtect/.test(key))).toEqual([])

  await page.evaluate(values => void Object.assign(localStorage, values), PRACTISED)
  await signIn(page, { ...PUPIL, username: 'chenyutong' })
  await seePupil(page, '陈雨桐')
  expect(await home.getByText('倪小波').count()).toBe(0)
  expect(await home.getByLabel('护眼模式').isChecked()).toBe(false)
})

test('whoever has not signed in since the start gets to the login without a network', async () => {
  const page = await openHome()
  await page.reload()
  const settings = await openSettings(page)
  await page.context().setOffline(true)
  await settings.getByRole('button', { name: '退出账号' }).tap()
  await answerDialog(page, '退出')
  await screenOf(page, 'pages/login').waitFor()
})

test('eyes are protected from the start of the app', async () => {
  const page = await openHome({ storage: { isShowEyeProtect: 'true' } })
  await expect.poll(() => isTinted(page)).toBe(true)
  await page.reload()
  await screenOf(page, 'pages/home').waitFor()
  await expect.poll(() => isTinted(page)).toBe(true)
})

test('a birthday and a sex that the server does not take are as before, and the pupil hears of it', async () => {
  await platform.set({ advert: 'none' })
  const page = await openApp({ storage: { isAgreeUserInstructionStudent: 'true' } })
  await signIn(page, { ...PUPIL, username: 'wumengyao' })
  const settings = await openSettings(page)
  const birthday = settings.getByText('生日')
  const tell = async () => {
    await birthday.tap()
    await settings.getByRole('button', { name: '确定' }).tap()
  }
  await platform.fail('/updataBirth', 500)
  await tell()
  expect(await readAlert(page)).toBe('生日没有保存成功，请稍后再试')
  expect(await settings.getByText(/\d年/).count()).toBe(0)
  await tell()
  await settings.getByText(/^\d{4}年\d\d月\d\d日$/).waitFor()
  expect(await settings.getByRole('button', { name: '生日' }).count()).toBe(0)

  await platform.fail('/gender', 500)
  await settings.getByRole('button', { name: '性别 女' }).tap()
  await centre(page, 'midifySex').getByRole('button', { name: '男' }).tap()
  expect(await readAlert(page)).toBe('性别没有保存成功，请稍后再试')
  await settings.getByRole('button', { name: '性别 女' }).waitFor()
})

test('a new portrait is seen at once; a cleared cache leaves recordings that wait to be sent', async () => {
  const page = await openHome()
  await page.evaluate(async () => {
    const files = await caches.open('files')
    for (const name of ['heard', 'SPOKEN']) {
      const headers = { Date: new Date().toUTCString() }
      await files.put(`media/${name}.wav`, new Response(new Uint8Array(2 * 1024 * 1024), { headers }))
    }
    const task = { uuid: 'SPOKEN', address: 'media/SPOKEN.wav', contentType: 'audio/wav', name: 'SPOKEN.wav' }
    localStorage.setItem('taskWorkerDB', JSON.stringify([task]))
  })
  const settings = await openSettings(page)
  const portrait = settings.locator('.portrait')
  await settings.getByRole('button', { name: '头像' }).tap()
  await settings.getByRole('button', { name: '取消' }).tap()
  await settings.getByRole('button', { name: '头像' }).tap()
  const [chooser] = await Promise.all([
    page.waitForEvent('filechooser'),
    settings.getByRole('button', { name: '从相册选择' }).tap(),
  ])
  await chooser.setFiles(join(import.meta.dirname, '../public/apple-touch-icon.png'))
  await expect.poll(() => portrait.getAttribute('src')).toContain('/sec/resources/image/')
  await expect.poll(() => portrait.evaluate((img: HTMLImageElement) => img.naturalWidth)).toBeGreaterThan(0)

  await settings.getByRole('button', { name: '清除缓存 2.0MB' }).tap()
  await answerDialog(page, '确认')
  expect(await readAlert(page)).toBe('清除成功')
  await settings.getByRole('button', { name: '清除缓存 0.0MB' }).waitFor()
  const left = await page.evaluate(async () =>
    (await (await caches.open('files')).keys()).map(({ url }) => url.slice(url.lastIndexOf('/') + 1)),
  )
  expect(left).toContain('SPOKEN.wav')
  expect(left).not.toContain('heard.wav')
})
