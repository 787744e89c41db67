import { onScopeDispose, shallowRef } from 'vue'
import { broadcast } from '@/core/broadcast'
import { urlOf } from '@/core/config'
import { device } from '@/platform/device'
import { nativeSound } from './nativeSound'
import { openSound, type Sound, type SoundEngine, type SoundRecord } from './sound'
import { webSound } from './webSound'

interface SoundSource {
  url: string
  /** Names the copy that the device keeps. */
  audioId: string
}

const freshRecord = (mode: SoundRecord['mode'] = 'html5', onlyplay = false): SoundRecord => ({
  audioDuration: -1,
  audioCurrentTime: 0,
  audioState: -1,
  mode,
  onlyplay,
})

/** Plays one sound at a time. What becomes of it is broadcast as "sound:…". */
export function createSoundManager() {
  let sound: Sound | undefined
  let engine: SoundEngine | undefined

  const manager = {
    soundManager: freshRecord(),

    setup({ url, audioId }: SoundSource, mode: SoundRecord['mode'], onlyplay = false) {
      manager.soundManager = freshRecord(mode, onlyplay)
      manager.destroyAudio()
      sound = openSound(manager.soundManager)
      engine = mode === 'media' ? nativeSound(sound, url, audioId) : webSound(sound, url)
    },

    playAudio: () => engine?.play(),
    pauseAudio: () => engine?.pause(),
    stopAudio: () => engine?.stop(),

    seekTo(milliseconds: number) {
      manager.soundManager.audioCurrentTime = Math.trunc(milliseconds)
      engine?.seekTo(manager.soundManager.audioCurrentTime)
    },

    destroyAudio() {
      sound?.close()
      sound = engine = undefined
      Object.assign(manager.soundManager, { audioDuration: -1, audioCurrentTime: 0, audioState: -1 })
      broadcast('sound:timeupdate')
      broadcast('sound:ended')
    },

    getDurationTime: () => manager.soundManager.audioDuration,
    getCurrentTime: () => manager.soundManager.audioCurrentTime,
    getAudioState: () => manager.soundManager.audioState,
  }
  return manager
}

export type SoundManager = ReturnType<typeof createSoundManager>

/** The sound manager of the player that stands open; null without one. */
export const audioSoundManager = shallowRef<SoundManager | null>(null)

/** Gives a player page its sound manager, for as long as the page stands. */
export function useSoundManager() {
  const manager = createSoundManager()
  audioSoundManager.value = manager
  onScopeDispose(() => {
    if (audioSoundManager.value === manager) audioSoundManager.value = null
    manager.destroyAudio()
  })
  return manager
}

/** What `setup` needs to play the recording of a question: `setup(...materialSound(id))`. */
export function materialSound(resourceId: string): [SoundSource, SoundRecord['mode']] {
  const url = urlOf('cdnResourcePath', '/resource', { resourceId })
  return [{ url, audioId: resourceId }, device.inApp ? 'media' : 'html5']
}
