import { nextTick, reactive } from 'vue'
import { showAlert } from '@/core/notices'
import { usePage } from '@/core/page'
import type { SoundEvent, SoundRecord } from './sound'
import type { SoundManager } from './soundManager'

export interface AudioPlace {
  /** The group that holds this control. */
  indexArticle: number
  /** The group on the screen. */
  initialArticleIndex: number
  /** The group that was on the screen before. */
  lastActiveIndex?: number
}

const isLength = (milliseconds: number | undefined): milliseconds is number =>
  Number.isFinite(milliseconds) && Number(milliseconds) > 0

/** Plays and shows the sound of its group; the sounds of other groups are no concern of this control. */
export function audioController(sound: SoundManager, place: AudioPlace) {
  const page = usePage()

  const events = reactive({
    /** -1: not ready, 0: paused, 1: playing. */
    audioState: -1 as SoundRecord['audioState'],
    audioCurrentTime: 0,
    audioDuration: undefined as number | undefined,
    /** Per cent of the length. */
    rangePos: 0,
    /** A finger holds the slider. */
    stopUpdate: false,
    audio_disabled: true,

    toggle() {
      if (events.audioState === -1) return
      if (events.audioState === 1) {
        events.audioState = 0
        sound.pauseAudio()
      } else {
        // After a failure this loads it again.
        events.audioState = events.audio_disabled ? -1 : 1
        sound.playAudio()
      }
    },

    seek(position: number) {
      events.rangePos = position
      events.stopUpdate = false
      const { audioDuration } = events
      if (!isLength(audioDuration)) return
      events.audioCurrentTime = (audioDuration * position) / 100
      sound.seekTo(events.audioCurrentTime)
    },
  })

  function on(event: SoundEvent, f: (isActive: boolean) => void) {
    // When the player moves on, the new sound is there before the new `place`.
    const react = () => f(place.indexArticle === place.initialArticleIndex)
    page.untilGone(sound.on(event, () => void nextTick(react)))
  }

  on('canplay', isActive => {
    if (!isActive) return
    if (events.audioState === -1) events.audioState = sound.getAudioState()
    events.audio_disabled = false
  })
  on('durationupdate', isActive => {
    const duration = sound.getDurationTime()
    if (isActive && duration > 0) events.audioDuration = duration
  })
  on('timeupdate', isActive => {
    if (!isActive) return
    events.audioCurrentTime = sound.getCurrentTime()
    if (events.stopUpdate) return
    events.rangePos = isLength(events.audioDuration)
      ? (events.audioCurrentTime / events.audioDuration) * 100
      : 0
  })
  on('ended', isActive => {
    if (!isActive) return
    events.audioState = sound.getAudioState()
    events.audioCurrentTime = 0
    events.rangePos = 0
  })
  on('pause', isActive => {
    const wasActive = place.indexArticle === place.lastActiveIndex
    if (events.audioState === 1 && (isActive || wasActive)) events.audioState = 0
  })
  on('init_error', isActive => {
    if (!isActive) return
    // The next tap tries again.
    events.audioState = 0
    events.audioCurrentTime = 0
    events.audioDuration = undefined
    events.audio_disabled = true
    showAlert('提示', '音频资源初始化失败')
  })

  return events
}
