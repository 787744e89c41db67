import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { type BrowserContext, chromium, type Locator, type Page } from 'playwright-core'
import { createServer, type PreviewServer, preview, type ViteDevServer } from 'vite'
import { afterAll, afterEach, beforeEach } from 'vitest'
import { findBrowser } from '../scripts/browser.mjs'
import { languageNews, unlearn } from '../scripts/browserNews.mjs'
import type { FailureOptions, ReceivedRequest } from '../server/platform'
import type { Settings } from '../server/state'
import { QUIET_HOME } from './seenGuides.mjs'

export const PUPIL = { username: 'nibbo2027', password: 'Nibbo2027' }
export const PHONE = { width: 390, height: 844 }
export const TABLET = { width: 820, height: 1180 }

const root = join(import.meta.dirname, '..')

type Served = ReturnType<typeof steered>

/** Controls the stand-in server that runs beside the app. */
function steered(server: PreviewServer | ViteDevServer) {
  const address = server.resolvedUrls?.local[0] ?? ''
  const steer = async (action: string, body: unknown = {}) => {
    const answer = await fetch(`${address}stand-in/${action}`, { method: 'POST', body: JSON.stringify(body) })
    if (!answer.ok) throw new Error(`${action}: ${await answer.text()}`)
  }
  return {
    address,
    /** The next answers to paths that contain this text fail. Status 0 is a missing network. */
    fail: (path: string, status: number, options?: FailureOptions) =>
      steer('fail', { path, status, ...options }),
    expire: (tokens: { access?: boolean; refresh?: boolean }) => steer('expire', tokens),
    set: (settings: Partial<Settings> | typeof QUIET_HOME) => steer('set', settings),
    reset: () => steer('reset'),
    async received(path: string) {
      const all = (await (await fetch(`${address}stand-in/received`)).json()) as ReceivedRequest[]
      return all.filter(request => request.path.includes(path))
    },
    /** The newest codes that this phone number was given. */
    async codesOf(phone: string) {
      const all = await (await fetch(`${address}stand-in/codes`)).json()
      return all[phone] as { picture: string; message: string }
    },
    close: () => server.close(),
  }
}

export const serveBuilt = async (outDir = 'dist') =>
  steered(await preview({ root, logLevel: 'warn', build: { outDir }, preview: { port: 0 } }))

/** From the sources, a flow can import the running app's own modules into the page. */
export async function serveSources() {
  const server = await createServer({ root, logLevel: 'warn', server: { port: 0 } })
  return steered(await server.listen())
}

/** Every flow file has its own server and browser, so that they can run side by side. */
export const platform = await serveBuilt()
const browser = await chromium.launch({
  executablePath: findBrowser(),
  // A microphone that hears a beep every second.
  args: ['--use-fake-device-for-media-stream'],
})
const opened: Page[] = []
/** Errors of the app about two recordings at once, where the second would get the score of the first. */
const mixedUp: string[] = []

beforeEach(async () => {
  await platform.reset()
  await platform.set({ ...QUIET_HOME, advert: 'full' })
})

afterEach(async ({ task }) => {
  for (const [index, page] of opened.splice(0).entries()) {
    if (task.result?.state === 'fail') {
      const path = join(tmpdir(), `flow-${task.id}-${index}.png`)
      await page.screenshot({ path })
      console.log(`${task.name}: the screen at the failure is ${path}`)
    }
    // A request that is just being changed would fail with the page, and the whole run with it.
    for (const place of [page, page.context()]) await place.unrouteAll({ behavior: 'ignoreErrors' })
    await page.context().close()
  }
  if (mixedUp.length) throw new Error(mixedUp.splice(0).join('\n'))
})

afterAll(async () => {
  await browser.close()
  await platform.close()
})

interface AppOptions {
  size?: { width: number; height: number }
  /** What an earlier visit has left in local storage. */
  storage?: Record<string, string>
  server?: Served
  /** What the pupil allows the browser; all else is refused. */
  permissions?: string[]
  /** Who signs in, if not the sample pupil. */
  pupil?: typeof PUPIL
  /** Shows the guides of the home page, as after every sign-out. */
  isGuided?: boolean
  /** Prepares the browser before it opens the app. */
  prepare?: (visit: BrowserContext) => Promise<unknown>
}

/** The app in a browser that was never here before. */
export async function openApp({
  size = PHONE,
  storage = {},
  server = platform,
  permissions = [],
  isGuided = false,
  prepare,
}: AppOptions = {}) {
  const ofMyZone = { myZoneCount: true, myZoneSetting: true, setting: true }
  const seen = { ...ofMyZone, ...JSON.parse(storage.modelIdentity ?? '{}'), firstPage: !isGuided }
  const visit = await browser.newContext({
    viewport: size,
    hasTouch: true,
    isMobile: true,
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    permissions,
  })
  visit.setDefaultTimeout(20_000)
  // From the sources the app comes in hundreds of files.
  visit.setDefaultNavigationTimeout(60_000)
  // Removes newer language features, so that every flow also finds what would fail on an old phone.
  await visit.addInitScript(unlearn, languageNews())
  await visit.addInitScript(
    values => {
      for (const [name, value] of Object.entries(values)) localStorage.setItem(name, value)
    },
    { ...storage, modelIdentity: JSON.stringify(seen) },
  )
  await prepare?.(visit)
  const page = await visit.newPage()
  opened.push(page)
  page.on('pageerror', error => console.error(`Error in the app: ${error.stack}`))
  page.on('console', message => message.text().startsWith('speech:') && mixedUp.push(message.text()))
  await page.goto(server.address)
  return page
}

/** The screen that the pupil sees: the top one of the stack. */
export const screenOf = (page: Page, path: string) => page.locator(`[data-page="${path}"]:not([inert])`)

export async function signIn(page: Page, { username, password } = PUPIL) {
  const login = screenOf(page, 'pages/login')
  await login.getByPlaceholder('账号/已绑定手机号').fill(username)
  await login.getByPlaceholder('输入密码').fill(password)
  await login.getByRole('button', { name: '登录', exact: true }).tap()
}

/** The sample pupil on the home page, past the advert, the agreements and the login. */
export async function openHome(options: AppOptions = {}) {
  await (options.server ?? platform).set(QUIET_HOME)
  const storage = { isAgreeUserInstructionStudent: 'true', ...options.storage }
  const page = await openApp({ ...options, storage })
  await signIn(page, options.pupil)
  await screenOf(page, 'pages/home').waitFor()
  return page
}

/** Opens "my zone" on the home page, which says who is signed in. */
export async function seePupil(page: Page, name: string) {
  const home = screenOf(page, 'pages/home')
  await home.getByRole('tab', { name: '我的' }).tap()
  await home.getByText(name).first().waitFor()
}

/** Presses a button of the open dialog. */
export const answerDialog = (page: Page, name: string) =>
  page.getByRole('alertdialog').getByRole('button', { name, exact: true }).tap()

/** Signs out in the settings, from the home page to the login. */
export async function signOut(page: Page) {
  await screenOf(page, 'pages/home').getByRole('tab', { name: '我的' }).tap()
  await screenOf(page, 'pages/home').getByRole('button', { name: '设置' }).tap()
  const settings = screenOf(page, 'pages/personalCenter/app/zoneSetting')
  await settings.getByRole('button', { name: '退出账号' }).tap()
  await answerDialog(page, '退出')
  await screenOf(page, 'pages/login').waitFor()
}

/** The buttons that would leave some of their taps to another one, which reaches into them, perhaps invisibly. */
export const robbedButtons = (place: Locator) =>
  place.locator('button:enabled').evaluateAll(all =>
    all
      .filter(button => {
        const { left, right, top, bottom } = button.getBoundingClientRect()
        for (let x = left + 1; x < right - 1; x += 2) {
          for (let y = top + 1; y < bottom - 1; y += 2) {
            const tapped = document.elementFromPoint(x, y)?.closest('button')
            if (tapped && tapped !== button) return true
          }
        }
        return false
      })
      .map(button => button.ariaLabel ?? button.textContent),
  )

/** Closes the open alert, and returns its text. */
export async function readAlert(page: Page) {
  const alert = page.getByRole('alertdialog')
  const text = await alert.locator('.dialog-text').innerText()
  await alert.getByRole('button', { name: '确定' }).tap()
  await alert.waitFor({ state: 'hidden' })
  return text
}

/** Taps through first-use guides, which have to come in this order. */
export async function seeGuides(page: Page, ...captions: string[]) {
  const next = page.getByRole('button', { name: '新手引导，点击继续' })
  for (const name of captions) {
    await page.getByRole('dialog', { name }).waitFor()
    // A double tap must not skip a guide: the app ignores taps that follow at once.
    await page.waitForTimeout(400)
    await next.dblclick()
  }
  await next.waitFor({ state: 'hidden' })
}
