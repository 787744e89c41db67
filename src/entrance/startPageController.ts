import { reactive } from 'vue'
import { root } from '@/core/appState'
import { type Failure, isRefusal } from '@/core/http'
import { userService } from '@/core/loginService'
import { fetchAhead, globalNavigator } from '@/core/navigator'
import { showAlert, tellOutage } from '@/core/notices'
import { usePage } from '@/core/page'
import { expireServerCookie, mayEnter, restoreToken, session } from '@/core/session'
import { dropData, fillFixedFields, getPlatformAndConnection } from '@/core/usage'
import { device } from '@/platform/device'
import { lifecycle } from '@/platform/lifecycle'
import { push } from '@/platform/push'
import { getSplashScreenImg, splashRemover } from './splash'
import { type Advert, startPageService } from './startPageService'

const PICTURE_ONLY = 3
const ENDED_ACTIVITY = 20191225
const TRY_AGAIN = 3000

/** Shows the advert, restores the session, then goes on to home or login. */
export function startPageController() {
  const page = usePage()
  const whileHere = page.latest()
  const token = restoreToken()
  let leaving = false
  let stopCountdown = () => {}

  const events = reactive({
    /** True while an advert is shown. */
    showsAdvert: false,
    /** True while taps on the page are ignored. */
    ignoresTaps: true,
    AdvData: null as Advert | null,
    countdown: 3,
    picture: '',
    pictureShown: splashRemover(),
    pushPage,
    pushAdDetail,
  })

  function init() {
    session.resume = false
    fillFixedFields()
    getPlatformAndConnection()
    fetchAhead(token ? 'pages/home' : 'pages/login')
    lifecycle.onReady(deviceReady)
    // Not ended with this page: the app comes back to the foreground for as long as it runs.
    lifecycle.onResume(resumed)
    page.untilGone(events.pictureShown)
    getAdvMessList()
  }

  async function deviceReady() {
    if (token?.token_type === 'mock') expireServerCookie()
    getPlatformAndConnection()
    const file = getSplashScreenImg(await device.screenSize())
    if (file && !events.picture) events.picture = `images/startPage/${file}`
  }

  async function getAdvMessList() {
    try {
      const { status, data } = await startPageService.getAdvMess({ roleTypeId: '1', clientType: '2' })
      if (status === 200 && data) showAdvert(data)
      else pushPage()
    } catch (failure) {
      if ((failure as Failure).status === -1) tellOutage('网络缓慢')
      pushPage()
    }
  }

  function showAdvert(advert: Advert) {
    events.AdvData = advert
    events.ignoresTaps = advert.messageType === PICTURE_ONLY
    events.showsAdvert = true
    const cover = advert.messages?.findLast(({ coverImageId }) => coverImageId)
    if (cover) events.picture = `data:image/png;base64,${cover.coverImageId}`
    stopCountdown = page.every(1000, () => {
      if (events.countdown > 0) events.countdown--
      else pushPage()
    })
  }

  function pushPage() {
    if (leave()) goOn()
  }

  /** False when the page is already being left: taps, countdown and answers may all ask for it. */
  function leave() {
    if (leaving) return false
    leaving = true
    stopCountdown()
    // Shows the spinner while the user record loads.
    events.ignoresTaps = true
    events.showsAdvert = false
    return true
  }

  async function goOn() {
    dropData.action = token ? 'AUTOLOGIN' : 'LOGIN'
    if (token && (await isWelcome())) open('pages/home', { channel: 'noLogin' })
    else open('pages/login')
  }

  /** Only a refusal leads to the login. Without an answer home opens, and asks again. */
  async function isWelcome() {
    try {
      const { data } = await whileHere(userService.getUser())
      const welcome = mayEnter(data)
      if (welcome) root.user = data
      return welcome
    } catch (failure) {
      return !isRefusal(failure)
    }
  }

  /** Replaces this page, also below the advert's own page. Retries until it works, since nothing else leads on. */
  async function open(path: string, data?: unknown) {
    if (!(await page.replaceBy(path, { data }))) page.after(TRY_AGAIN, () => open(path, data))
  }

  async function pushAdDetail() {
    const advert = events.AdvData
    if (events.ignoresTaps || !advert) return
    events.ignoresTaps = true
    const ended = advert.messages?.[0]?.messageAttribute === ENDED_ACTIVITY
    if (ended && token) showAlert('提示', '活动已经结束')
    else if (ended) pushPage()
    else if ((advert.h5Url || advert.messageContent) && leave()) {
      const data = { data: advert, callback: goOn }
      if (!(await globalNavigator.pushPage('pages/startPageDetail', { data }))) goOn()
    }
  }

  init()
  return events
}

function resumed() {
  session.resume = true
  getPlatformAndConnection()
  if (device.platform === 'iOS') push.clearBadge().catch(error => console.warn('badge not cleared', error))
}
