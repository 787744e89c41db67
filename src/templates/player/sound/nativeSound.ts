import { showAlert } from '@/core/notices'
import { files, isFileName } from '@/platform/files'
import { fileTransfer } from '@/platform/fileTransfer'
import { createMediaPlayer, type MediaPlayer, type MediaStatus } from '@/platform/mediaPlayer'
import { addAudio, type Sound, type SoundEngine } from './sound'
import { DURATION_CHECKS as WEB_CHECKS } from './webSound'

const DURATION_CHECKS = 51

const downloads = new Map<string, Promise<void>>()

/** A pupil who comes back while a sound is still on its way waits for that same download. */
function download(url: string, path: string) {
  const running =
    downloads.get(path) ?? fileTransfer.download(url, path).finally(() => downloads.delete(path))
  downloads.set(path, running)
  return running
}

/** Plays in the device's own player, from a copy that is loaded once and kept. */
export function nativeSound(sound: Sound, url: string, audioId: string): SoundEngine {
  const { record, signal, emit } = sound
  let path = ''
  let isReady = false
  /** Missing once the sound has ended: the device's players are few. */
  let player: MediaPlayer | undefined

  function dropPlayer() {
    player?.stop()
    player?.release()
    player = undefined
  }
  signal.addEventListener('abort', dropPlayer)

  const readDuration = async () => (await player?.duration().catch(() => -1)) ?? -1

  async function readPosition() {
    const asked = player
    const seconds = await asked?.position().catch(error => console.warn('no position', error))
    // By now the sound may have been paused and moved, or have ended.
    if (seconds === undefined || asked !== player || record.audioState !== 1) return
    const time = seconds * 1000
    if (time <= -1 || time === record.audioCurrentTime) return
    record.audioCurrentTime = time
    emit('sound:timeupdate')
  }

  function halt() {
    sound.unfollow()
    record.audioState = 0
  }

  function finish() {
    halt()
    record.audioCurrentTime = 0
    dropPlayer()
    emit('sound:ended')
  }

  const reports: Record<MediaStatus, () => void> = {
    none: () => emit('sound:none'),
    starting() {
      emit('sound:starting')
      record.audioState = 0
    },
    running() {
      emit('sound:running')
      // Some players report it again after every seek.
      if (record.audioState === 1) return
      record.audioState = 1
      if (record.onlyplay) return
      player?.seekTo(record.audioCurrentTime)
      sound.learnDuration(readDuration, DURATION_CHECKS)
      sound.follow(readPosition)
    },
    paused() {
      halt()
      emit('sound:pause')
    },
    stopped: finish,
  }

  const createPlayer = () =>
    createMediaPlayer(
      path,
      () => emit('sound:init_media_error'),
      status => reports[status](),
    )

  function learnDurationFromServer() {
    if (record.audioDuration >= 0) return
    const { audio, remove } = addAudio(url, signal)
    const read = () => {
      if (audio.duration > 0) remove()
      return audio.duration
    }
    audio.addEventListener('loadedmetadata', () => sound.learnDuration(read, WEB_CHECKS, remove), { signal })
  }

  function ready() {
    player = createPlayer()
    isReady = true
    if (!record.onlyplay) sound.learnDuration(readDuration, DURATION_CHECKS, learnDurationFromServer)
    emit('sound:canplay')
  }

  async function prepare() {
    try {
      path = (await files.audioFolder()) + audioId
    } catch {
      if (!signal.aborted) showAlert('提示', '操作文件的权限获取失败！')
      return
    }
    // An id with "../" in it would lead out of the folder.
    if (!isFileName(audioId)) return emit('sound:init_error')
    const isKept = await files.exists(path)
    if (signal.aborted) return
    sound.emitSoon(isKept ? 'sound:init_is_exist' : 'sound:init_is_not_exist')
    if (!isKept) {
      try {
        await download(url, path)
      } catch {
        return emit('sound:init_error')
      }
      if (signal.aborted) return
      emit('sound:init_success')
    }
    ready()
  }
  void prepare()

  return {
    play() {
      if (!isReady) return
      player ??= createPlayer()
      player.play()
    },
    pause() {
      if (!isReady) return
      player?.pause()
      halt()
      emit('sound:pause')
    },
    stop() {
      if (!isReady) return
      halt()
      emit('sound:stop')
      if (player) finish()
    },
    seekTo: milliseconds => player?.seekTo(milliseconds),
  }
}
