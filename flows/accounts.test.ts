import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp, PUPIL, platform, readAlert, screenOf, seePupil, signIn } from './app'

const FREE_NUMBER = '13900000002'

async function openLogin() {
  await platform.set({ advert: 'none' })
  return openApp({ storage: { isAgreeUserInstructionStudent: 'true' } })
}

/** Types a number and the code that is sent to it. */
async function proveNumber(page: Page, path: string, number: string) {
  const screen = screenOf(page, path)
  await screen.getByPlaceholder('手机号').fill(number)
  await screen.getByRole('button', { name: '发送验证码' }).tap()
  await screen.getByText('60秒后可重发').waitFor()
  await screen.getByPlaceholder('输入验证码').fill((await platform.codesOf(number)).message)
}

test('a first login: a picture, a phone number, a password of their own, and in with it', async () => {
  const page = await openLogin()
  await signIn(page, { ...PUPIL, username: 'hetianyou' })
  const gate = screenOf(page, 'pages/personalInfo')
  await gate.getByRole('button', { name: '更换头像' }).tap()
  const [chooser] = await Promise.all([
    page.waitForEvent('filechooser'),
    gate.getByRole('button', { name: '从相册选择' }).tap(),
  ])
  await chooser.setFiles(join(import.meta.dirname, '../public/apple-touch-icon.png'))
  const picture = gate.locator('.avatar img')
  await expect.poll(() => picture.getAttribute('src')).toContain('/sec/resources/image/')
  await expect.poll(() => picture.evaluate((img: HTMLImageElement) => img.naturalWidth)).toBeGreaterThan(0)

  await gate.getByRole('button', { name: '确 定' }).tap()
  await proveNumber(page, 'pages/bindPhone', FREE_NUMBER)
  await screenOf(page, 'pages/bindPhone').getByRole('button', { name: '下一步' }).tap()
  expect(await readAlert(page)).toBe('手机号绑定成功')

  const change = screenOf(page, 'pages/personalCenter/reModifyPwd')
  await change.getByPlaceholder('请输入新密码').fill('abcdefg1')
  await change.getByPlaceholder('请确认新密码').fill('abcdefg1')
  await change.getByRole('button', { name: '确认修改' }).tap()
  await page.getByRole('button', { name: '知道啦!' }).tap()

  const login = screenOf(page, 'pages/login')
  await expect.poll(() => login.getByPlaceholder('账号/已绑定手机号').inputValue()).toBe('hetianyou')
  await signIn(page, { username: FREE_NUMBER, password: 'abcdefg1' })
  await seePupil(page, '何天佑')
})

test('a forgotten password is set anew, and the login waits for it', async () => {
  const page = await openLogin()
  await screenOf(page, 'pages/login').getByText('忘记密码？').tap()
  await proveNumber(page, 'pages/forgetPassword', '13800000001')
  const screen = screenOf(page, 'pages/forgetPassword')
  await screen.getByPlaceholder('请输入至少8位新密码').fill('abcdefg1')
  await screen.getByRole('button', { name: '下一步' }).tap()
  expect(await readAlert(page)).toBe('新密码修改成功，请用新密码进行登录')
  await signIn(page, { ...PUPIL, password: 'abcdefg1' })
  await seePupil(page, '倪小波')
})
