import { device } from './device'
import { files } from './files'
import { type Travel, untilStalled } from './untilStalled'

export interface UploadOptions {
  /** A content type among the headers sends the bare file, otherwise it goes as the field "file" of a form. */
  headers?: Record<string, string>
  httpMethod?: 'POST' | 'PUT'
  fileName?: string
  mimeType?: string
  /** Aborting rejects at once. */
  signal?: AbortSignal
}

export interface Carrier {
  upload(fileUrl: string, server: string, options: UploadOptions & Travel): Promise<{ response: string }>
  /** Writes straight to `path`; may leave a part of the file when it fails. */
  download(url: string, path: string, headers: Record<string, string>, travel: Travel): Promise<void>
}

/** `status` is the server's answer, -1 when there was none. */
export class TransferError extends Error {
  constructor(
    readonly status: number,
    message: string,
  ) {
    super(message)
  }
}

const carrier = async (): Promise<Carrier> =>
  (await (device.inApp ? import('./fileTransferNative') : import('./fileTransferWeb'))).carrier

/** Timeouts without progress, in milliseconds. A phone may report data as sent that still waits in its buffer. */
const UPLOAD_STALLED = 60_000
const DOWNLOAD_STALLED = 20_000

let lastPart = 0

/** Every transfer settles: with status -1 when the connection is dead. */
export const fileTransfer = {
  async upload(fileUrl: string, server: string, options: UploadOptions = {}) {
    const { upload } = await carrier()
    return untilStalled(
      UPLOAD_STALLED,
      travel => upload(fileUrl, server, { ...options, ...travel }),
      options.signal,
    )
  },

  /** A file at `path` is always whole: it gets its name once all of it has arrived. */
  async download(url: string, path: string, headers: Record<string, string> = {}) {
    const part = `${path}.${Date.now()}-${lastPart++}.part`
    try {
      const { download } = await carrier()
      await untilStalled(DOWNLOAD_STALLED, travel => download(url, part, headers, travel))
      await files.rename(part, path)
    } catch (error) {
      await files.remove(part).catch(() => {})
      throw error
    }
  },
}
