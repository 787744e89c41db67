import { fileNameOf } from '@/core/util'
import { fetchWithProgress } from './fetchWithProgress'
import { contentOf, keepFile } from './filesWeb'
import { type Carrier, TransferError } from './fileTransfer'

/** Only the browser itself may set these. */
const OWN_HEADERS = ['host', 'content-length']

function sendable(headers: Record<string, string>) {
  return Object.fromEntries(
    Object.entries(headers).filter(([name]) => !OWN_HEADERS.includes(name.toLowerCase())),
  )
}

/** Without the session's rules: a transfer goes to other servers too, and carries only its own headers. */
async function send<T>(
  read: (answer: Response) => Promise<T>,
  ...request: Parameters<typeof fetchWithProgress>
) {
  try {
    const answer = await fetchWithProgress(...request)
    if (!answer.ok) throw new TransferError(answer.status, answer.statusText)
    return await read(answer)
  } catch (error) {
    throw error instanceof TransferError ? error : new TransferError(-1, String(error))
  }
}

export const carrier: Carrier = {
  async upload(fileUrl, url, { headers = {}, httpMethod = 'POST', fileName, mimeType, signal, moved }) {
    const content = await contentOf(fileUrl)
    const isBare = Object.keys(headers).some(name => name.toLowerCase() === 'content-type')
    const form = new FormData()
    const name = fileName ?? fileNameOf(fileUrl)
    form.append('file', new File([content], name, { type: mimeType ?? content.type }))
    const request = { method: httpMethod, headers: sendable(headers), body: isBare ? content : form, signal }
    const response = await send(answer => answer.text(), url, request, moved)
    return { response }
  },
  async download(url, path, headers, { signal, moved }) {
    await keepFile(path, await send(answer => answer.blob(), url, { headers, signal }, moved))
  },
}
