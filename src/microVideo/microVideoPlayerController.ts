import { nextTick, reactive, watch } from 'vue'
import { flip } from '@/common-components/flip'
import { collectionService, type MicroVideoData } from '@/common-components/microVideo/microVideos'
import { broadcast } from '@/core/broadcast'
import type { Failure } from '@/core/http'
import { globalNavigator } from '@/core/navigator'
import { showAlert } from '@/core/notices'
import { usePage } from '@/core/page'
import { device } from '@/platform/device'
import { drawHostedVideo, type HostedVideoPlayer, loadHostedVideo } from '@/platform/hostedVideo'
import { lifecycle } from '@/platform/lifecycle'
import { GONE, type VideoDetail, type VideoRow, videoService } from './videoService'

/** Nobody looks through more, and a phone would freeze while it draws them. */
const MOST_RELATED = 30

/** Plays a short lesson, and others that help with the same. */
export function microVideoPlayerController() {
  const page = usePage<MicroVideoData>()
  const [newest, newestDraw] = [page.latest(), page.latest()]
  const { subjectId, updateMicroVideoDataCount } = page.data
  let player: HostedVideoPlayer | undefined
  let { videoId } = page.data
  let isCounting = false

  const events = reactive({
    microVideoId: page.data.microVideoId,
    /** Null while it loads, and the videos beside it. */
    video: null as (VideoDetail & { microVideoId: number; others: number }) | null,
    related: null as VideoRow[] | null,
    failed: false,
    isDrawn: false,
    /** Only the film did not load. */
    isFilmLost: false,
    /** Includes the pupil's own like. */
    get complimentCount() {
      const { others = 0, isCompliment = false } = this.video ?? {}
      return others + Number(isCompliment)
    },
    load,
    drawVideo: () => drawVideo(videoId),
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
      events.video = {
        ...data,
        microVideoId,
        others: (data.complimentCount ?? 0) - Number(data.isCompliment ?? 0),
      }
      const { data: related } = await newest(videoService.getRecommendList(microVideoId, subjectId))
      events.related = related.slice(0, MOST_RELATED)
    } catch (failure) {
      events.failed = (failure as Failure).status !== 404
      if (events.failed) return
      showAlert('提示', GONE)
      page.close()
    }
  }

  async function drawVideo(id: string) {
    videoId = id
    Object.assign(events, { isDrawn: false, isFilmLost: false })
    try {
      await newestDraw(loadHostedVideo().then(nextTick))
      player = drawHostedVideo('#microVideoPlayer', { vid: id, flashvars: { autoplay: false } })
    } catch {
      events.isFilmLost = true
    }
  }

  function goToVideoPlayer(video: VideoRow) {
    if (!events.related) return
    events.microVideoId = video.microVideoId
    drawVideo(video.videoId)
    load()
  }

  /** The hosted player reports every start. Until one has been saved, further ones count as the same view. */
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

  /** The server may answer after the page has closed. */
  async function changeCollect(video: Pick<VideoRow, 'microVideoId' | 'collect'>) {
    const { microVideoId } = video
    const isSaved = await flip(video, 'collect', on => collectionService.collect(microVideoId, on))
    if (isSaved) broadcast('updateVideoCollectStatus', [{ microVideoId, collect: !!video.collect }])
  }

  const pause = () => player?.j2s_pauseVideo()

  function goToSuggestPage() {
    pause()
    // In WeChat on Android the keyboard would cover the text field.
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
    // Restores the callbacks of a test below, which may have a video of its own.
    Object.assign(window, { s2j_onPlayerInitOver, s2j_onPlayStart })
  })

  page.untilGone(lifecycle.onPause(pause))
  watch(page.isTop, isTop => isTop || pause())
  drawVideo(videoId)
  load()
  return events
}
