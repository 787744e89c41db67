import { nextTick, onScopeDispose } from 'vue'
import { root } from '@/core/appState'
import { showAlert } from '@/core/notices'
import { publicAddress } from '@/core/usage'
import { drawHostedVideo, type HostedVideoPlayer, loadHostedVideo } from '@/platform/hostedVideo'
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
/** The video on the screen. */
let drawn: HostedVideoPlayer | undefined

/** Draws hosted videos into the video areas of a player page. */
export const videoListeningManager = {
  /** Resolves with the play token, which stays good until the video has been started. */
  async drawVideo(source: string, vid: string, articleIndex: number, token?: string) {
    if (source !== 'polyv') {
      showAlert('提示', '视频资源出错！')
      throw new Error(`Nothing plays videos of "${source}"`)
    }
    const mine = ++lastDraw
    await loadHostedVideo()
    const playsafe = token || (await requestToken(vid))
    // The group that was just turned to has its video area only now.
    await nextTick()
    const selector = areaOf(articleIndex)
    if (mine !== lastDraw || !document.querySelector(selector)) return playsafe
    drawn = drawHostedVideo(selector, { vid, playsafe, forceH5: true })
    return playsafe
  },

  pause: () => drawn?.j2s_pauseVideo(),

  /** Takes the video out of a group's area, which ends it. */
  clear(articleIndex: number) {
    drawn = undefined
    document.querySelector(areaOf(articleIndex))?.firstElementChild?.remove()
  },
}

let owner: object | undefined

/** A player page calls this once, and takes its videos along when it closes. */
export function useVideoManager() {
  const player = {}
  owner = player
  onScopeDispose(() => {
    // The player that took this one's place has its own by now.
    if (owner !== player) return
    lastDraw++
    drawn = undefined
    delete window.s2j_onPlayStart
  })
}
