interface Sent {
  method?: string
  headers?: Record<string, string>
  body?: Blob | FormData
  signal: AbortSignal
}

/** As `fetch`, which can't tell how much of a file has been sent: `moved` hears whenever something has travelled. */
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
    // Without a body it would only make the browser ask another server for leave first.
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
