import { type PluginListenerHandle, registerPlugin } from '@capacitor/core'
import { device } from './device'
import { files } from './files'
import { endOf } from './nativeEvents'

export type MediaStatus = 'none' | 'starting' | 'running' | 'paused' | 'stopped'

/** One sound in the device's own player. */
export interface MediaPlayer {
  /** Goes on while the screen is locked. */
  play(): void
  pause(): void
  stop(): void
  /** Ends the player; nothing is reported after it. */
  release(): void
  seekTo(milliseconds: number): void
  /** Seconds; 0 or less while unknown. */
  duration(): Promise<number>
  /** Seconds; -1 when there is none. */
  position(): Promise<number>
}

type Create = (
  path: string,
  onError: (error: unknown) => void,
  onStatus: (status: MediaStatus) => void,
) => MediaPlayer

interface NativeSound {
  create(request: { id: string; path: string }): Promise<void>
  play(request: { id: string; playWhenScreenIsLocked: boolean }): Promise<void>
  pause(request: { id: string }): Promise<void>
  stop(request: { id: string }): Promise<void>
  release(request: { id: string }): Promise<void>
  seekTo(request: { id: string; milliseconds: number }): Promise<void>
  getDuration(request: { id: string }): Promise<{ seconds: number }>
  getPosition(request: { id: string }): Promise<{ seconds: number }>
  addListener(
    event: 'status',
    f: (detail: { id: string; status: MediaStatus }) => void,
  ): Promise<PluginListenerHandle>
}

const native = registerPlugin<NativeSound>('SoundPlayer')

let lastId = 0

const createNative: Create = (path, onError, onStatus) => {
  const id = String(++lastId)
  const end = endOf(native.addListener('status', detail => detail.id === id && onStatus(detail.status)))
  const run = (work: Promise<void>) => void work.catch(onError)
  run(native.create({ id, path }))
  return {
    play: () => run(native.play({ id, playWhenScreenIsLocked: true })),
    pause: () => run(native.pause({ id })),
    stop: () => run(native.stop({ id })),
    release() {
      end()
      run(native.release({ id }))
    },
    seekTo: milliseconds => run(native.seekTo({ id, milliseconds })),
    duration: async () => (await native.getDuration({ id })).seconds,
    position: async () => (await native.getPosition({ id })).seconds,
  }
}

/** The browser's stand-in: the same reports from an audio element. */
const createElement: Create = (path, onError, onStatus) => {
  const audio = new Audio()
  let isReleased = false
  /** What was asked for before the address was known. */
  let shallPlay = false
  const ready = files
    .displayUrl(path)
    .catch(() => path)
    .then(address => {
      if (!isReleased) audio.src = address
    })
  const on = (event: string, f: () => void) => audio.addEventListener(event, () => isReleased || f())
  let status: MediaStatus = 'none'
  const report = (next: MediaStatus) => {
    if (next === status) return
    status = next
    onStatus(next)
  }
  on('play', () => report('starting'))
  on('playing', () => report('running'))
  on('ended', () => report('stopped'))
  // An element also pauses at its end and when it is stopped.
  on('pause', () => !audio.ended && status !== 'stopped' && report('paused'))
  on('error', () => onError(audio.error))
  return {
    play() {
      shallPlay = true
      ready.then(() => (shallPlay ? audio.play() : undefined)).catch(onError)
    },
    pause() {
      shallPlay = false
      audio.pause()
    },
    stop() {
      shallPlay = false
      audio.pause()
      audio.currentTime = 0
      report('stopped')
    },
    release() {
      isReleased = true
      shallPlay = false
      audio.pause()
      audio.removeAttribute('src')
    },
    seekTo(milliseconds) {
      audio.currentTime = milliseconds / 1000
    },
    duration: async () => audio.duration || -1,
    position: async () => audio.currentTime,
  }
}

export const createMediaPlayer: Create = (path, onError, onStatus) =>
  (device.inApp ? createNative : createElement)(path, onError, onStatus)
