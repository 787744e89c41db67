import { device } from './device'
import { files } from './files'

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
  upload(fileUrl: string, server: string, options: UploadOptions): Promise<{ response: string }>
  /** Writes straight to `path`; may leave a part of the file when it fails. */
  download(url: string, path: string, headers: Record<string, string>): Promise<void>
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

let lastPart = 0

export const fileTransfer = {
  async upload(fileUrl: string, server: string, options: UploadOptions = {}) {
    return (await carrier()).upload(fileUrl, server, options)
  },

  /** A file at `path` is always whole: it gets its name once all of it has arrived. */
  async download(url: string, path: string, headers: Record<string, string> = {}) {
    const part = `${path}.${Date.now()}-${lastPart++}.part`
    try {
      await (await carrier()).download(url, part, headers)
      await files.rename(part, path)
    } catch (error) {
      await files.remove(part).catch(() => {})
      throw error
    }
  },
}
