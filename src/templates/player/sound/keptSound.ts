import { files, isFileName } from '@/platform/files'
import { fileTransfer } from '@/platform/fileTransfer'

const downloads = new Map<string, Promise<void>>()

/** A pupil who comes back while a sound is still on its way waits for that same download. */
function download(url: string, path: string) {
  const running =
    downloads.get(path) ?? fileTransfer.download(url, path).finally(() => downloads.delete(path))
  downloads.set(path, running)
  return running
}

/** The path of the copy that a device loads once and keeps, so that no slow network interrupts the sound. */
export async function keptSound(url: string, audioId: string) {
  // An id with "../" in it would lead out of the folder.
  if (!isFileName(audioId)) throw new Error(`No name for a file: ${audioId}`)
  // Without the extension an iPhone takes the file for a web page.
  const path = `${await files.audioFolder()}${audioId}.mp3`
  if (!(await files.exists(path))) await download(url, path)
  return path
}
