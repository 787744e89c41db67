import axios, { AxiosError } from 'axios'
import { filterPath } from '@/core/util'
import { contentOf, keepFile } from './filesWeb'
import { type Carrier, TransferError } from './fileTransfer'

/** Without the session's rules: a transfer goes to other servers too, and carries only its own headers. */
export const transferClient = axios.create({ adapter: ['xhr', 'fetch'] })

function failed(error: unknown): never {
  if (!(error instanceof AxiosError)) throw error
  throw new TransferError(error.response?.status ?? -1, error.message)
}

/** The browser writes these itself and lets no page do it. */
const OWN_HEADERS = ['host', 'content-length']

function sendable(headers: Record<string, string>) {
  return Object.fromEntries(
    Object.entries(headers).filter(([name]) => !OWN_HEADERS.includes(name.toLowerCase())),
  )
}

export const carrier: Carrier = {
  async upload(fileUrl, url, { headers = {}, httpMethod = 'POST', fileName, mimeType, progress, signal }) {
    const content = contentOf(fileUrl)
    const isBare = Object.keys(headers).some(name => name.toLowerCase() === 'content-type')
    const form = new FormData()
    const name = fileName ?? filterPath(fileUrl)
    form.append('file', new File([content], name, { type: mimeType ?? content.type }))
    const answer = await transferClient
      .request<string>({
        url,
        method: httpMethod,
        headers: sendable(headers),
        data: isBare ? content : form,
        responseType: 'text',
        // The answer is handed on as the text that it is.
        transformResponse: text => text,
        onUploadProgress: ({ loaded, total = content.size }) => progress?.({ loaded, total }),
        signal,
      })
      .catch(failed)
    return { response: answer.data }
  },
  async download(url, path, headers) {
    const answer = await transferClient.get<Blob>(url, { headers, responseType: 'blob' }).catch(failed)
    keepFile(path, answer.data)
  },
}
