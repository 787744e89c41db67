import { type Broadcasts, broadcast } from '@/core/broadcast'

export interface SoundRecord {
  /** Milliseconds; -1 until known. */
  audioDuration: number
  /** Milliseconds. */
  audioCurrentTime: number
  /** -1: not ready, 0: stands, 1: plays. */
  audioState: -1 | 0 | 1
  mode: 'html5' | 'media'
  /** Neither length nor position are asked for. */
  onlyplay: boolean
}

export interface SoundEngine {
  play(): void
  pause(): void
  stop(): void
  seekTo(milliseconds: number): void
}

export type SoundEvent = Extract<keyof Broadcasts, `sound:${string}`>

const POLL = 100

export type Sound = ReturnType<typeof openSound>

/** One sound from its setup to its teardown: afterwards nothing of it is heard, whatever answers late. */
export function openSound(record: SoundRecord) {
  const life = new AbortController()
  const { signal } = life
  let endFollowing = () => {}

  function every(check: () => void) {
    const timer = setInterval(() => (signal.aborted ? clearInterval(timer) : check()), POLL)
    return () => clearInterval(timer)
  }

  function emit(event: SoundEvent) {
    if (!signal.aborted) broadcast(event)
  }

  return {
    record,
    signal,
    emit,
    close: () => life.abort(),

    emitSoon: (event: SoundEvent) => void setTimeout(emit, POLL, event),

    /** Asks for the length (seconds) until it is known, `checks` times at most. */
    learnDuration(read: () => number | Promise<number>, checks: number, missed = () => {}) {
      let left = checks
      let isKnown = false
      const end = every(async () => {
        const isLast = --left === 0
        if (isLast) end()
        const seconds = await read()
        if (isKnown || signal.aborted) return
        if (seconds > 0) {
          isKnown = true
          end()
          record.audioDuration = seconds * 1000
          emit('sound:durationupdate')
        } else if (isLast) missed()
      })
    },

    /** Keeps the position up to date; one poll runs at a time. */
    follow(check: () => void) {
      endFollowing()
      endFollowing = every(check)
    },
    unfollow: () => endFollowing(),
  }
}

/** Without controls it shows nothing. It leaves with the sound or through the returned function. */
export function addAudio(url: string, signal: AbortSignal) {
  const audio = document.createElement('audio')
  audio.src = url
  document.body.append(audio)
  function remove() {
    audio.pause()
    audio.removeAttribute('src')
    audio.remove()
  }
  signal.addEventListener('abort', remove)
  return { audio, remove }
}
