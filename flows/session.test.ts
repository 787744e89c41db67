import type { Page } from 'playwright-core'
import { afterAll, beforeEach, expect, test } from 'vitest'
import { openHome, PUPIL, readAlert, screenOf, seeGuides, seePupil, serveSources, signIn } from './app'
import { open, PRACTISED } from './player'

const platform = await serveSources()
beforeEach(() => platform.reset())
afterAll(() => platform.close())

const OTHER_PUPIL = { ...PUPIL, username: 'chenyutong' }
/** The guide that a new pupil sees first. */
const FIRST_GUIDE = '所有的作业都在这里'

/** Home fetches the player ahead: from the sources it comes in hundreds of files, which would hold up the calls. */
async function openHomeAtRest() {
  const page = await openHome({ server: platform })
  await page.evaluate(`import('/src/templates/english/templateEnglish.vue').then(() => {})`)
  return page
}

/** Sends three requests at once, as a page does; returns the pupil or the status of each. */
const threeCalls = (page: Page) =>
  page.evaluate<(string | number)[]>(`import('/src/core/loginService.ts').then(({ userService }) => {
    const call = () => userService.getUser().then(({ data }) => data.fullName, ({ status }) => status)
    return Promise.all([call(), call(), call()])
  })`)

const refuseEverything = async () => {
  await platform.expire({ access: true, refresh: true })
  await platform.fail('/token/access', 401)
}

test('an expired token is renewed once, and nobody notices', async () => {
  const page = await openHomeAtRest()
  await platform.expire({ access: true })
  expect(await threeCalls(page)).toEqual(['倪小波', '倪小波', '倪小波'])
  expect(await platform.received('/token/refresh')).toHaveLength(1)
  expect(await page.getByRole('alertdialog').count()).toBe(0)
  expect(await screenOf(page, 'pages/home').isVisible()).toBe(true)
})

test('when no renewal helps the pupil signs in and goes on where the work was', async () => {
  const page = await openHomeAtRest()
  await refuseEverything()
  const calls = threeCalls(page)
  await screenOf(page, 'pages/login').waitFor()
  await signIn(page)
  expect(await calls).toEqual(['倪小波', '倪小波', '倪小波'])
  await seePupil(page, '倪小波')
  await expect.poll(() => page.locator('[data-page]').count()).toBe(1)
})

test('going back instead fails the calls, and the next one asks again', async () => {
  const page = await openHomeAtRest()
  await refuseEverything()
  const calls = threeCalls(page)
  await screenOf(page, 'pages/login').waitFor()
  await page.goBack()
  await screenOf(page, 'pages/home').waitFor()
  expect(await calls).toEqual([401, 401, 401])

  const next = threeCalls(page)
  await screenOf(page, 'pages/login').waitFor()
  await signIn(page)
  expect(await next).toEqual(['倪小波', '倪小波', '倪小波'])
})

test("another pupil who signs in there does not get the first one's work", async () => {
  const page = await openHomeAtRest()
  await refuseEverything()
  const calls = threeCalls(page)
  await screenOf(page, 'pages/login').waitFor()
  await signIn(page, OTHER_PUPIL)
  expect(await calls).toEqual([-1, -1, -1])
  await seeGuides(page, FIRST_GUIDE)
  await seePupil(page, '陈雨桐')
  expect(await page.getByRole('alertdialog').count()).toBe(0)
})

test('whoever signs in after a start with a dead session is signed in wholly', async () => {
  const page = await openHome({ server: platform })
  const userid = () => page.evaluate(() => localStorage.getItem('userid'))
  const before = await userid()
  await platform.expire({ access: true, refresh: true })
  await page.reload()
  await signIn(page, OTHER_PUPIL)
  await seeGuides(page, FIRST_GUIDE)
  await seePupil(page, '陈雨桐')
  await expect.poll(() => page.locator('[data-page]').count()).toBe(1)
  expect(await userid()).not.toBe(before)
})

test('a homework that was opening leaves nothing above the page after a new sign-in', async () => {
  const page = await openHome({ server: platform, storage: PRACTISED })
  const card = screenOf(page, 'pages/home').getByRole('button', { name: 'Unit 6 课后作业' })
  await card.waitFor()
  await refuseEverything()
  await card.tap()
  await screenOf(page, 'pages/login').waitFor()
  for (const state of ['hidden', 'visible']) {
    await page.evaluate(value => {
      Object.defineProperty(document, 'visibilityState', { value, configurable: true })
      document.dispatchEvent(new Event('visibilitychange'))
    }, state)
  }
  await signIn(page)
  await open(page, 'Unit 6 课后作业')
})

test('a moment without network during the renewal signs nobody out', async () => {
  const page = await openHomeAtRest()
  await platform.expire({ access: true })
  await platform.fail('/token/refresh', 0, { delay: 300 })
  expect(await threeCalls(page)).toEqual([-1, -1, -1])
  expect(await readAlert(page)).toBe('网络异常~,操作失败')
  expect(await threeCalls(page)).toEqual(['倪小波', '倪小波', '倪小波'])
})
