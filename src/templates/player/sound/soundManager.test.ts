import { beforeEach, expect, it, vi } from 'vitest'
import { type Broadcasts, listen } from '@/core/broadcast'
import { notices } from '@/core/notices'
import { files } from '@/platform/files'
import { fileTransfer } from '@/platform/fileTransfer'
import { createMediaPlayer, type MediaPlayer, type MediaStatus } from '@/platform/mediaPlayer'
import { createSoundManager } from './soundManager'

vi.mock('@/platform/mediaPlayer')

const EVENTS = [
  'waiting canplay pause stop ended timeupdate durationupdate init_error init_is_exist init_is_not_exist',
  'init_success init_media_error none starting running',
]
  .join(' ')
  .split(' ')
  .map(name => `sound:${name}` as keyof Broadcasts)

const DOWNLOAD = 300

let heard: string[] = []
let kept: Set<string>

/** What was heard since the last look; equal events in a row count once. */
function news() {
  const names = heard.filter((name, index) => name !== heard[index - 1])
  heard = []
  return names.join(' ')
}

/** A device's player that plays `length` seconds and reports as devices do. */
function scriptedPlayer(path: string, report: (status: MediaStatus) => void, length = 40): MediaPlayer {
  let position = 0
  let timer: ReturnType<typeof setInterval> | undefined
  const halt = () => clearInterval(timer)
  return {
    play() {
      report('starting')
      report('running')
      timer = setInterval(() => {
        position += 0.05
        if (position < length) return
        halt()
        report('stopped')
      }, 50)
    },
    pause() {
      halt()
      report('paused')
    },
    stop: halt,
    release: vi.fn(),
    seekTo(milliseconds) {
      position = milliseconds / 1000
    },
    duration: async () => (path.includes('mute') ? -1 : length),
    position: async () => position,
  }
}

beforeEach(() => {
  vi.useFakeTimers()
  heard = []
  notices.alerts = []
  kept = new Set(['sounds/kept'])
  vi.mocked(createMediaPlayer).mockClear()
  vi.mocked(createMediaPlayer).mockImplementation((path, _, report) => scriptedPlayer(path, report))
  vi.spyOn(files, 'audioFolder').mockResolvedValue('sounds/')
  vi.spyOn(files, 'exists').mockImplementation(async path => kept.has(path))
  vi.spyOn(fileTransfer, 'download').mockImplementation(async (_, path) => {
    await new Promise(resolve => setTimeout(resolve, DOWNLOAD))
    if (path.includes('broken')) throw new Error('no such sound')
    kept.add(path)
  })
  const ends = EVENTS.map(name => listen(name, () => heard.push(name.replace('sound:', ''))))
  return () => {
    vi.useRealTimers()
    for (const end of ends) end()
    document.body.innerHTML = ''
  }
})

const wait = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds)
const source = (audioId: string) => ({ url: `https://www.example.test/${audioId}`, audioId })

it('plays a kept sound to its end on the device, and once more', async () => {
  const manager = createSoundManager()
  manager.setup(source('kept'), 'media')
  expect(news()).toBe('timeupdate ended')
  await wait(100)
  expect(news()).toBe('canplay init_is_exist durationupdate')
  expect(manager.getDurationTime()).toBe(40_000)
  expect(fileTransfer.download).not.toHaveBeenCalled()

  manager.seekTo(30_000.7)
  manager.playAudio()
  await wait(1000)
  expect(news()).toBe('starting running durationupdate timeupdate')
  expect(manager.getAudioState()).toBe(1)
  expect(manager.getCurrentTime()).toBeCloseTo(31_000, -2)

  manager.pauseAudio()
  manager.pauseAudio()
  await wait(500)
  expect(news()).toBe('pause')
  manager.playAudio()
  await wait(10_000)
  expect(news()).toMatch(/^starting running .*timeupdate ended$/)
  expect([manager.getAudioState(), manager.getCurrentTime()]).toEqual([0, 0])

  manager.playAudio()
  await wait(1000)
  expect(manager.getCurrentTime()).toBeLessThan(1001)
})

it('loads a sound once, also for a pupil who leaves and comes back meanwhile', async () => {
  const manager = createSoundManager()
  manager.setup(source('new'), 'media')
  await wait(50)
  manager.setup(source('kept'), 'media')
  await wait(50)
  manager.setup(source('new'), 'media')
  news()
  await wait(DOWNLOAD + 100)
  expect(news()).toBe('init_is_not_exist init_success canplay durationupdate')
  manager.setup(source('new'), 'media')
  await wait(100)
  expect(fileTransfer.download).toHaveBeenCalledOnce()
})

it.each(['new', 'broken'])('hears nothing of the sound "%s" that arrives after its time', async name => {
  const manager = createSoundManager()
  manager.setup(source(name), 'media')
  await wait(150)
  manager.setup(source('kept'), 'media')
  await wait(100)
  news()
  await wait(DOWNLOAD)
  expect(news()).toBe('')
  expect(vi.mocked(createMediaPlayer).mock.calls.map(([path]) => path)).toEqual(['sounds/kept'])

  manager.setup(source(name), 'media')
  manager.destroyAudio()
  news()
  await wait(DOWNLOAD)
  expect(news()).toBe('')
})

it('tells of a failed download and of refused files, and then plays nothing', async () => {
  const manager = createSoundManager()
  manager.setup(source('broken'), 'media')
  await wait(DOWNLOAD)
  manager.playAudio()
  expect(news()).toBe('timeupdate ended init_is_not_exist init_error')

  vi.mocked(files.audioFolder).mockRejectedValue(new Error('refused'))
  manager.setup(source('kept'), 'media')
  await wait(500)
  expect(news()).toBe('timeupdate ended')
  expect(notices.alerts).toEqual([{ title: '提示', text: '操作文件的权限获取失败！' }])
  expect(createMediaPlayer).not.toHaveBeenCalled()
})

it.each(['../secrets', '..', '%2e%2e%2fsecrets', 'a/b'])('the sound "%s" touches no file', async audioId => {
  const manager = createSoundManager()
  manager.setup(source(audioId), 'media')
  await wait(500)
  expect(news()).toBe('timeupdate ended init_error')
  expect(files.exists).not.toHaveBeenCalled()
  expect(fileTransfer.download).not.toHaveBeenCalled()
})

it('asks the server for a length that the device does not tell', async () => {
  kept.add('sounds/mute')
  const manager = createSoundManager()
  manager.setup(source('mute'), 'media')
  await wait(5000)
  expect(document.querySelector('audio')).toBeNull()
  await wait(200)
  const audio = document.querySelector('audio') as HTMLAudioElement
  audio.dispatchEvent(new Event('loadedmetadata'))
  Object.defineProperty(audio, 'duration', { value: 7 })
  news()
  await wait(100)
  expect([news(), manager.getDurationTime()]).toEqual(['durationupdate', 7000])
  expect(document.querySelector('audio')).toBeNull()
})

it('plays in a browser straight from the server', async () => {
  const manager = createSoundManager()
  manager.setup(source('new'), 'html5')
  manager.setup(source('kept'), 'html5')
  const [audio, ...others] = document.querySelectorAll('audio')
  expect([audio.src, others]).toEqual(['https://www.example.test/kept', []])
  const happens = (event: string) => audio.dispatchEvent(new Event(event))
  Object.defineProperty(audio, 'duration', { value: 20 })
  vi.spyOn(audio, 'play').mockResolvedValue()
  news()

  happens('canplay')
  expect(manager.getAudioState()).toBe(0)
  await wait(300)
  expect(news()).toBe('canplay durationupdate')

  manager.seekTo(4000)
  manager.playAudio()
  manager.playAudio()
  await wait(1000)
  expect(heard).toEqual(Array(10).fill('timeupdate'))
  expect(manager.getCurrentTime()).toBe(4000)
  happens('waiting')
  expect(manager.getAudioState()).toBe(-1)
  happens('canplay')
  expect(manager.getAudioState()).toBe(1)

  manager.stopAudio()
  expect(audio.currentTime).toBe(0)
  audio.currentTime = 20
  happens('ended')
  expect([manager.getAudioState(), audio.currentTime]).toEqual([0, 0])
  news()
  await wait(500)
  expect(news()).toBe('')

  manager.destroyAudio()
  happens('error')
  expect(news()).toBe('timeupdate ended')
  expect(document.querySelector('audio')).toBeNull()
})
