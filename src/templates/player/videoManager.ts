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

interface VideoPage {
  /** The video on the screen. */
  drawn?: HostedVideoPlayer
  playStarts?: () => void
}

/** The player pages that are open. One test may have opened above another. */
const pages: VideoPage[] = []
let lastDraw = 0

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
    // The new group's video area is mounted only now.
    await nextTick()
    const selector = areaOf(articleIndex)
    if (mine !== lastDraw || !document.querySelector(selector)) return playsafe
    const drawn = drawHostedVideo(selector, { vid, playsafe, forceH5: true })
    Object.assign(pages.at(-1) ?? {}, { drawn })
    return playsafe
  },

  pause: () => pages.at(-1)?.drawn?.j2s_pauseVideo(),

  /** Takes the video out of a group's area, which ends it. */
  clear(articleIndex: number) {
    delete pages.at(-1)?.drawn
    document.querySelector(areaOf(articleIndex))?.firstElementChild?.remove()
  },
}

/** A player page calls this once, and takes its videos along when it closes. */
export function useVideoManager() {
  const page: VideoPage = {}
  pages.push(page)
  onScopeDispose(() => {
    const isNewest = pages.at(-1) === page
    pages.splice(pages.indexOf(page), 1)
    // The player that took this one's place has its own by now.
    if (!isNewest) return
    lastDraw++
    window.s2j_onPlayStart = pages.at(-1)?.playStarts
  })

  return {
    /** Tells when a video of this page begins to play. */
    onStart(f: () => void) {
      page.playStarts = window.s2j_onPlayStart = f
    },
  }
}
