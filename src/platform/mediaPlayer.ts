import { files } from './files'

export type MediaStatus = 'running' | 'stopped'

/** `load` frees the memory at once; otherwise it stays in use until the next garbage collection. */
export function freeMedia(audio: HTMLAudioElement) {
  audio.pause()
  audio.removeAttribute('src')
  audio.load()
}

/** Plays one of the app's own files, or a sound of the web, to its end. */
export function createMediaPlayer(
  path: string,
  onError: (error: unknown) => void,
  onStatus: (status: MediaStatus) => void,
) {
  const audio = new Audio()
  let isReleased = false
  const on = (event: string, f: () => void) => audio.addEventListener(event, () => isReleased || f())
  on('playing', () => onStatus('running'))
  on('ended', () => onStatus('stopped'))
  on('error', () => onError(audio.error))

  return {
    async play() {
      const address = await files.displayUrl(path).catch(() => path)
      if (isReleased) return
      audio.src = address
      audio.play().catch(error => isReleased || onError(error))
    },
    /** Nothing is reported after it. */
    release() {
      isReleased = true
      freeMedia(audio)
    },
  }
}
