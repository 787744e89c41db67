import { files } from '@/platform/files'
import { taskWorker } from './taskWorker'

const LIFETIME = 90 * 24 * 3600 * 1000

/** Sounds that tests have left on the device. A recording that still has to be sent lies beside them, and stays. */
export async function leftoverSounds() {
  const waiting = taskWorker.waitingFiles()
  const all = await files.list(await files.audioFolder())
  return all.filter(({ isDirectory, name }) => !isDirectory && !waiting.includes(name))
}

/** Else they would fill a small phone over the years. */
export async function dropOldSounds() {
  const found = await leftoverSounds().catch(() => [])
  const old = found.filter(({ savedAt = Date.now() }) => Date.now() - savedAt > LIFETIME)
  await Promise.allSettled(old.map(({ url }) => files.remove(url)))
}
