import { nextTick, onScopeDispose } from 'vue'
import { root } from '@/core/appState'
import { showAlert } from '@/core/notices'
import { usePage } from '@/core/page'
import { publicAddress } from '@/core/usage'
import { templateService } from './templateService'

async function requestToken(videoId: string) {
  const { data } = await templateService.getVideoToken({
    qelPolyvDetailsList: [
      {
        ts: String(Date.now()),
        ip: publicAddress(),
        userId: root.user?.ubuserId as number,
        username: root.user?.username as string,
        extraParams: 'HTML5',
        videoId,
      },
    ],
  })
  return data[0].token
}

const areaOf = (articleIndex: number) => `#videoPlayer${articleIndex}`

let lastDraw = 0
/** Nothing while no player is open: even an empty function made there would keep its whole page. */
let closePage: (() => void) | undefined

/** Draws hosted videos into the video areas of a player page. */
export const videoListeningManager = {
  /** Resolves with the play token, which stays good until the video has been started. */
  async drawVideo(source: string, vid: string, articleIndex: number, token?: string) {
    if (source !== 'polyv') {
      showAlert('提示', '视频资源出错！')
      throw new Error(`Nothing plays videos of "${source}"`)
    }
    if (!window.polyvObject) {
      showAlert('提示', '视频加载失败，请返回后重试')
      closePage?.()
      return new Promise<never>(() => {})
    }
    const mine = ++lastDraw
    const playsafe = token || (await requestToken(vid))
    // The group that was just turned to has its video area only now.
    await nextTick()
    const selector = areaOf(articleIndex)
    if (mine !== lastDraw || !document.querySelector(selector)) return playsafe
    videoListeningManager.clear(articleIndex)
    window.polyvObject(selector).videoPlayer({
      width: '100%',
      height: '100%',
      vid,
      flashvars: { interaction_img_height: '120', wmode: 'opaque' },
      playsafe,
      forceH5: true,
    })
    return playsafe
  },

  /** Takes the video out of a group's area, which ends it. */
  clear(articleIndex: number) {
    document.querySelector(areaOf(articleIndex))?.firstElementChild?.remove()
  },
}

/** A player page calls this once: it closes when no video can be played, and takes its videos along. */
export function useVideoManager() {
  const { close } = usePage()
  closePage = close
  onScopeDispose(() => {
    // The player that took this one's place has its own by now.
    if (closePage !== close) return
    closePage = undefined
    lastDraw++
    delete window.s2j_onPlayStart
  })
}
