import axios, { AxiosError, type AxiosRequestConfig } from 'axios'

/** A failed request as every caller sees it; `status` is -1 when no answer came. */
export interface Failure<T = unknown> {
  status: number
  data?: T
  headers: Record<string, string>
  request: SentRequest
}

export interface Answer<T = unknown> {
  status: number
  data: T
  headers: Record<string, string>
}

export interface SentRequest extends AxiosRequestConfig {
  url: string
  /** It has waited for a new token once already. */
  replayed?: boolean
}

export type RequestOptions = Pick<AxiosRequestConfig, 'headers' | 'timeout' | 'withCredentials' | 'params'>

/** What a log may tell of a failure: the whole record holds the pupil's token. */
export const reasonOf = (failure: unknown) => (failure as Failure).status ?? failure

/** The one way to the platform's servers. The session's rules hang on it (sessionRules.ts). */
export const client = axios.create({ adapter: 'fetch', withCredentials: true })

function failureOf(error: unknown): Failure {
  if (!(error instanceof AxiosError)) throw error
  const { response, config } = error
  return {
    status: response?.status ?? -1,
    data: response?.data,
    headers: (response?.headers ?? {}) as Record<string, string>,
    request: config as SentRequest,
  }
}

export async function send<T>(request: SentRequest): Promise<Answer<T>> {
  const { status, data, headers } = await client.request<T>(request)
  return { status, data, headers: headers as Record<string, string> }
}

client.interceptors.response.use(undefined, error => Promise.reject(failureOf(error)))

export const http = {
  get: <T>(url: string, options?: RequestOptions) => send<T>({ ...options, method: 'GET', url }),
  delete: <T>(url: string, options?: RequestOptions) => send<T>({ ...options, method: 'DELETE', url }),
  post: <T>(url: string, data?: unknown, options?: RequestOptions) =>
    send<T>({ ...options, method: 'POST', url, data }),
  put: <T>(url: string, data?: unknown, options?: RequestOptions) =>
    send<T>({ ...options, method: 'PUT', url, data }),
}
