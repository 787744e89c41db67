export interface Sent {
  method?: string
  headers?: Record<string, string>
  body?: Blob | FormData
  signal: AbortSignal
}

/** Like `fetch`, which has no upload progress: `moved` is called whenever a part was sent or received. */
export const fetchWithProgress = (
  url: string,
  { method = 'GET', headers = {}, body, signal }: Sent,
  moved: () => void,
) =>
  new Promise<Response>((resolve, reject) => {
    const request = new XMLHttpRequest()
    request.open(method, url)
    request.responseType = 'blob'
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value)
    request.onprogress = moved
    // Without a body the listener would only cause a CORS preflight request.
    if (body) request.upload.onprogress = moved
    request.onload = () => {
      const { response, status, statusText } = request
      resolve(new Response(response?.size ? response : null, { status, statusText }))
    }
    const abort = () => reject(new DOMException('Aborted', 'AbortError'))
    request.onabort = abort
    request.onerror = () => reject(new TypeError('Failed to fetch'))
    if (signal.aborted) return abort()
    signal.addEventListener('abort', () => request.abort())
    request.send(body)
  })
