import { fileTransfer, TransferError, type UploadOptions } from '@/platform/fileTransfer'
import { isOwnServer } from './config'
import { session } from './session'
import { authorizationFor, renewToken } from './sessionRules'

/** A refusal for an expired token is tried once more with the next one, as requests are. */
async function signed<T>(
  authorization: () => string | undefined,
  refusals: number[],
  transfer: (headers: Record<string, string>) => Promise<T>,
) {
  const first = authorization()
  if (!first) return transfer({})
  try {
    return await transfer({ Authorization: first })
  } catch (error) {
    const isRefused = error instanceof TransferError && refusals.includes(error.status)
    if (!isRefused || !(await renewToken(first))) throw error
    return transfer({ Authorization: authorization() ?? '' })
  }
}

/** Files to and from the platform. They go past the server access, in the device's own way. */
export const signedTransfer = {
  /** Upload targets want the token without being named as secured. */
  upload: (fileUrl: string, server: string, options: Omit<UploadOptions, 'headers'> = {}) =>
    signed(
      () => (isOwnServer(server) ? session.basicAuthHeaderValue : undefined),
      [401],
      headers => fileTransfer.upload(fileUrl, server, { ...options, headers }),
    ),

  download: (url: string, path: string) =>
    signed(
      () => authorizationFor(url),
      [401, 403],
      headers => fileTransfer.download(url, path, headers),
    ),
}
