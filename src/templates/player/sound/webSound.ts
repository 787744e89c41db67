import { addAudio, type Sound, type SoundEngine } from './sound'

export const DURATION_CHECKS = 21

/** Plays straight from the server. */
export function webSound(sound: Sound, url: string): SoundEngine {
  const { record, signal, emit } = sound
  const { audio } = addAudio(url, signal)
  const on = (event: string, f: () => void) => audio.addEventListener(event, f, { signal })
  let isReady = false

  function halt() {
    sound.unfollow()
    record.audioState = 0
  }

  on('waiting', () => {
    record.audioState = -1
    emit('sound:waiting')
  })
  on('canplay', () => {
    emit('sound:canplay')
    if (record.audioState === -1) record.audioState = isReady ? 1 : 0
    if (!isReady && !record.onlyplay) sound.learnDuration(() => audio.duration, DURATION_CHECKS)
    isReady = true
  })
  on('pause', () => {
    record.audioState = 0
    emit('sound:pause')
  })
  on('ended', () => {
    halt()
    audio.currentTime = 0
    emit('sound:ended')
  })
  on('error', () => emit('sound:init_error'))

  return {
    play() {
      if (!record.onlyplay) {
        sound.follow(() => {
          record.audioCurrentTime = audio.currentTime * 1000
          emit('sound:timeupdate')
        })
      }
      audio.play().catch(error => console.warn('sound does not play', error))
    },
    pause() {
      halt()
      audio.pause()
      emit('sound:pause')
    },
    stop() {
      halt()
      audio.pause()
      audio.currentTime = 0
      emit('sound:stop')
    },
    seekTo(milliseconds) {
      audio.currentTime = milliseconds / 1000
    },
  }
}
