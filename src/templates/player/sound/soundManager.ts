import { onScopeDispose, shallowRef } from 'vue'
import { broadcast } from '@/core/broadcast'
import { urlOf } from '@/core/config'
import { openSound, type Sound, type SoundRecord, type SoundSource } from './sound'

const freshRecord = (): SoundRecord => ({ audioDuration: -1, audioCurrentTime: 0, audioState: -1 })

/** Plays one sound at a time. What becomes of it is broadcast as "sound:…". */
export function createSoundManager() {
  let sound: Sound | undefined

  const manager = {
    soundManager: freshRecord(),

    setup(source: SoundSource) {
      manager.destroyAudio()
      sound = openSound(manager.soundManager, source)
    },

    playAudio: () => sound?.play(),
    pauseAudio: () => sound?.pause(),

    seekTo(milliseconds: number) {
      manager.soundManager.audioCurrentTime = Math.trunc(milliseconds)
      sound?.seekTo(manager.soundManager.audioCurrentTime)
    },

    destroyAudio() {
      sound?.close()
      sound = undefined
      manager.soundManager = freshRecord()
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

/** The recording of a question. */
export const materialSound = (resourceId: string): SoundSource => ({
  url: urlOf('cdnResourcePath', '/resource', { resourceId }),
  audioId: resourceId,
})
