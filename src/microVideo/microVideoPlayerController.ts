import { nextTick, reactive } from 'vue'
import { flip } from '@/common-components/flip'
import { collectionService, type MicroVideoData } from '@/common-components/microVideo/microVideos'
import { broadcast } from '@/core/broadcast'
import type { Failure } from '@/core/http'
import { globalNavigator } from '@/core/navigator'
import { showAlert } from '@/core/notices'
import { usePage } from '@/core/page'
import { device } from '@/platform/device'
import { drawHostedVideo, type HostedVideoPlayer, loadHostedVideo } from '@/platform/hostedVideo'
import { GONE, type VideoDetail, type VideoRow, videoService } from './videoService'

/** Plays a short lesson, and others that help with the same. */
export function microVideoPlayerController() {
  const page = usePage<MicroVideoData>()
  const [newest, newestDraw] = [page.latest(), page.latest()]
  const { subjectId, updateMicroVideoDataCount } = page.data
  /** What the pupil has collected or given back here; the pages below show it, too. */
  const collected = new Map<number, boolean>()
  let player: HostedVideoPlayer | undefined
  let isCounting = false

  const events = reactive({
    microVideoId: page.data.microVideoId,
    /** Null while it loads, and the videos beside it. */
    video: null as (VideoDetail & { microVideoId: number; others: number }) | null,
    related: null as VideoRow[] | null,
    failed: false,
    isDrawn: false,
    /** With the pupil's own thumb. */
    get complimentCount() {
      const { others = 0, isCompliment = false } = this.video ?? {}
      return others + Number(isCompliment)
    },
    load,
    goToVideoPlayer,
    support,
    changeCollect,
    goToSuggestPage,
  })

  async function load() {
    const { microVideoId } = events
    Object.assign(events, { related: null, failed: false })
    try {
      const { data } = await newest(videoService.getVideoDetail(microVideoId))
      events.video = { ...data, microVideoId, others: data.complimentCount - Number(data.isCompliment) }
      events.related = (await newest(videoService.getRecommendList(microVideoId, subjectId))).data
    } catch (failure) {
      events.failed = (failure as Failure).status !== 404
      if (events.failed) return
      showAlert('提示', GONE)
      page.close()
    }
  }

  async function drawVideo(videoId: string) {
    events.isDrawn = false
    try {
      await newestDraw(loadHostedVideo().then(nextTick))
      player = drawHostedVideo('#microVideoPlayer', { vid: videoId, flashvars: { autoplay: false } })
    } catch {
      showAlert('提示', 'micro video 视频加载失败，请返回后重试')
      page.close()
    }
  }

  function goToVideoPlayer(video: VideoRow) {
    if (!events.related) return
    events.microVideoId = video.microVideoId
    drawVideo(video.videoId)
    load()
  }

  /** The outside player tells of every start; while one is not counted yet, the next is taken for the same. */
  function countView() {
    if (isCounting) return
    isCounting = true
    if (events.microVideoId === page.data.microVideoId) updateMicroVideoDataCount?.()
    const counted = () => {
      isCounting = false
    }
    videoService.saveWatchAttempt(events.microVideoId).then(counted, () => {})
  }

  async function support() {
    const { video } = events
    if (video) await flip(video, 'isCompliment', on => videoService.compliment(video.microVideoId, on))
  }

  async function changeCollect(video: Pick<VideoRow, 'microVideoId' | 'collect'>) {
    const remember = () => collected.set(video.microVideoId, !!video.collect)
    const saved = flip(video, 'collect', on => collectionService.collect(video.microVideoId, on))
    remember()
    await saved
    remember()
  }

  function goToSuggestPage() {
    player?.j2s_pauseVideo()
    // There the keyboard would cover what is typed.
    if (device.inWeChatBrowser && !device.isIOS) return
    const { microVideoId } = events
    globalNavigator.pushPage('pages/microVideo/app/microSuggestion', { data: { microVideoId } })
  }

  const { s2j_onPlayerInitOver, s2j_onPlayStart } = window
  Object.assign(window, {
    s2j_onPlayerInitOver: () => {
      events.isDrawn = true
    },
    s2j_onPlayStart: countView,
  })
  page.untilGone(() => {
    // A test below may have a video of its own.
    Object.assign(window, { s2j_onPlayerInitOver, s2j_onPlayStart })
    if (!collected.size) return
    const changes = [...collected].map(([microVideoId, collect]) => ({ microVideoId, collect }))
    broadcast('updateVideoCollectStatus', changes)
  })

  drawVideo(page.data.videoId)
  load()
  return events
}
