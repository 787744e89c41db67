import { expect, test, vi } from 'vitest'
import { broadcast } from '@/core/broadcast'
import { files } from '@/platform/files'
import { dropOldSounds } from './leftoverSounds'
import { taskWorker } from './taskWorker'

test('a phone keeps sounds for a term, not for ever, and a recording until it has been sent', async () => {
  const daysAgo = (days: number) => Date.now() - days * 24 * 3600 * 1000
  const kept = { 'old.mp3': 91, 'new.mp3': 89, 'waiting.wav': 91, 'in a browser': undefined }
  const entries = Object.entries(kept).map(([name, days]) => ({
    ...{ url: `media/${name}`, name, isDirectory: false, size: 1, type: '' },
    savedAt: days && daysAgo(days),
  }))
  vi.spyOn(files, 'list').mockResolvedValue(entries)
  vi.spyOn(taskWorker, 'waitingFiles').mockReturnValue(['waiting.wav'])
  const remove = vi.spyOn(files, 'remove').mockResolvedValue()
  await dropOldSounds()
  expect(remove.mock.calls).toEqual([['media/old.mp3']])
})

test('neither voice nor photographs of a pupil stay on the device after the sign-out', async () => {
  const names: Record<string, string[]> = {
    'media/': ['said.wav', 'waiting.wav', 'listening.mp3'],
    'photos/': ['taken.jpg'],
  }
  const entry = (folder: string) => (name: string) => ({
    url: folder + name,
    name,
    isDirectory: false,
    size: 1,
    type: '',
  })
  vi.spyOn(files, 'list').mockImplementation(async folder => names[folder].map(entry(folder)))
  vi.spyOn(taskWorker, 'waitingFiles').mockReturnValue(['waiting.wav'])
  const remove = vi.spyOn(files, 'remove').mockResolvedValue()
  broadcast('signedOut')
  await vi.waitFor(() => expect(remove.mock.calls).toEqual([['photos/taken.jpg'], ['media/said.wav']]))
})
