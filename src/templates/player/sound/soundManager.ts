import { onScopeDispose } from 'vue'
import { urlOf } from '@/core/config'
import { openSound, type Sound, type SoundEvent, type SoundRecord, type SoundSource } from './sound'

const freshRecord = (): SoundRecord => ({ audioDuration: -1, audioCurrentTime: 0, audioState: -1 })

/** Plays one sound at a time, and tells its listeners what becomes of it. */
export function createSoundManager() {
  let sound: Sound | undefined
  const listeners = new Map<() => void, SoundEvent>()

  const manager = {
    soundManager: freshRecord(),

    tell(event: SoundEvent) {
      for (const [listener, name] of [...listeners]) if (name === event) listener()
    },

    /** Returns the function that ends the listening. */
    on(event: SoundEvent, f: () => void) {
      const listener = () => f()
      listeners.set(listener, event)
      return () => void listeners.delete(listener)
    },

    setup(source: SoundSource) {
      manager.destroyAudio()
      sound = openSound(manager.soundManager, source, manager.tell)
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
      manager.tell('timeupdate')
      manager.tell('ended')
    },

    getDurationTime: () => manager.soundManager.audioDuration,
    getCurrentTime: () => manager.soundManager.audioCurrentTime,
    getAudioState: () => manager.soundManager.audioState,
  }
  return manager
}

export type SoundManager = ReturnType<typeof createSoundManager>

/** Gives a player page its own sound manager, since another test may open above it. */
export function useSoundManager() {
  const manager = createSoundManager()
  onScopeDispose(manager.destroyAudio)
  return manager
}

/** The recording of a question. */
export const materialSound = (resourceId: string): SoundSource => ({
  url: urlOf('cdnResourcePath', '/resource', { resourceId }),
  audioId: resourceId,
})
