import { afterAll, expect, test } from 'vitest'
import { openHome, serveSources } from './app'

const platform = await serveSources()
afterAll(() => platform.close())

test('the second half of a double tap on an alert does not answer the question behind it', async () => {
  const page = await openHome({ server: platform })
  await page.evaluate(`import('/src/core/notices.ts').then(({ askAlert, showAlert }) => {
    showAlert('提示', '网络异常')
    askAlert('现在退出？', ['再等等', '退出'])
  })`)
  const alert = page.getByRole('alertdialog')
  await alert.waitFor()
  await page.waitForTimeout(400)
  const box = await alert.getByRole('button', { name: '确定' }).boundingBox()
  const { x, y, width, height } = box as NonNullable<typeof box>
  // Where the question has its second button.
  const tap = () => page.touchscreen.tap(x + width * 0.75, y + height / 2)
  // On a busy machine the second tap comes late, so the app has to ignore taps for longer.
  await page.evaluate('{ const later = setTimeout; setTimeout = (action, time) => later(action, 10 * time) }')
  await tap()
  await alert.getByText('现在退出？').waitFor()
  await tap()
  await page.waitForTimeout(4000)
  expect(await alert.count()).toBe(1)
  await tap()
  await alert.waitFor({ state: 'detached' })
})
