import { FILE_LIFETIME, files } from '@/platform/files'
import { taskWorker } from './taskWorker'

/** Sounds that tests have left on the device. A recording that still has to be sent lies beside them, and stays. */
export async function leftoverSounds() {
  const waiting = taskWorker.waitingFiles()
  const all = await files.list(await files.audioFolder())
  return all.filter(({ isDirectory, name }) => !isDirectory && !waiting.includes(name))
}

export async function dropOldSounds() {
  const found = await leftoverSounds().catch(() => [])
  const old = found.filter(({ savedAt = Date.now() }) => Date.now() - savedAt > FILE_LIFETIME)
  await Promise.allSettled(old.map(({ url }) => files.remove(url)))
}
