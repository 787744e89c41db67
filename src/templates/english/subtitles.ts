import { reactive } from 'vue'
import { showAlert } from '@/core/notices'
import type { Group } from '../player/questions/useGroup'
import type { Video, VideoVariantName } from '../player/records'
import { videoListeningManager } from '../player/videoManager'

const PAUSE_AFTER_REDRAW = 800

/** The switch between a video with subtitles and the same video without. */
export function subtitleSwitch({ player, article, indexArticle }: Group) {
  const { VideoInfo } = article.Video as Video
  const idOf = (name: VideoVariantName) => (VideoInfo[name] || undefined)?.Sid
  const hasBoth = idOf('Subtitle') !== null && idOf('NoSubtitle') !== null

  const events = reactive({
    isSwitchChecked: hasBoth ? Boolean(player.dealData.ShowSubTitle) : Boolean(idOf('Subtitle')),
    // In the error book a tap tells why there is nothing to switch.
    isSwitchDisabled: !hasBoth && player.item.channel !== 'errorBook',

    async subtitle() {
      if (events.isSwitchDisabled) return
      events.isSwitchDisabled = true
      const missing = (['Subtitle', 'NoSubtitle'] as const).find(name => !idOf(name))
      if (missing) {
        showAlert('提示', missing === 'Subtitle' ? '该视频没有字幕版哦' : '该视频没有无字幕版哦')
        VideoInfo.active = missing === 'Subtitle' ? 'NoSubtitle' : 'Subtitle'
        events.isSwitchChecked = missing !== 'Subtitle'
        return
      }
      events.isSwitchChecked = !events.isSwitchChecked
      videoListeningManager.clear(indexArticle)
      const enable = () => {
        events.isSwitchDisabled = false
      }
      try {
        await player.moves.drawVariant(
          article,
          indexArticle,
          events.isSwitchChecked ? 'Subtitle' : 'NoSubtitle',
        )
        player.page.after(PAUSE_AFTER_REDRAW, enable)
      } catch {
        enable()
      }
    },
  })
  return events
}
