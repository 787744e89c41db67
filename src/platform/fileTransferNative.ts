import { FileTransfer, type FileTransferError } from '@capacitor/file-transfer'
import { type Carrier, TransferError } from './fileTransfer'
import { endOf } from './nativeEvents'
import type { Travel } from './untilStalled'

function failed(error: { message: string; data?: FileTransferError }): never {
  throw new TransferError(error.data?.httpStatus ?? -1, error.message)
}

/** The plug-in can't stop a transfer: after an abort its result is ignored. */
const aborted = (signal: AbortSignal) =>
  new Promise<never>((_, reject) => {
    const abort = () => reject(new TransferError(-1, 'Aborted'))
    if (signal.aborted) abort()
    signal.addEventListener('abort', abort, { once: true })
  })

/** Progress events come from all transfers at once: any of them shows that the connection is alive. */
async function follow<T>(transfer: Promise<T>, { signal, moved }: Travel) {
  const endListening = endOf(FileTransfer.addListener('progress', moved))
  try {
    return await Promise.race([transfer.catch(failed), aborted(signal)])
  } finally {
    endListening()
  }
}

export const carrier: Carrier = {
  async upload(path, url, { headers, httpMethod = 'POST', mimeType, ...travel }) {
    const file = { path, url, headers, method: httpMethod, mimeType, chunkedMode: false, progress: true }
    const { response = '' } = await follow(FileTransfer.uploadFile(file), travel)
    return { response }
  },
  async download(url, path, headers, travel) {
    await follow(FileTransfer.downloadFile({ url, path, headers, progress: true }), travel)
  },
}
