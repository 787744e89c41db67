import { credentials } from '@/platform/credentials'
import type { Answer, Failure, SentRequest } from './http'
import { isEmpty } from './util'

export interface TokenRecord {
  token_type: string
  access_token: string
  refresh_token: string
}

/** A request that the server refused, and the caller who still waits for its answer. */
export interface WaitingRequest {
  failure: Failure
  request: SentRequest
  resolve: (answer: Answer | Promise<Answer>) => void
  reject: (failure: Failure) => void
}

export const session = {
  /** What signs a request: token type, blank, access token. Empty after logout. */
  basicAuthHeaderValue: undefined as string | undefined,
  requestQueue: [] as WaitingRequest[],
  /** True from a return to the foreground until the next answer, which reports it. */
  resume: false,
}

const TOKEN_KEYS = ['token_type', 'access_token', 'refresh_token'] as const

/** Signs the requests from now on; `storeToken` also keeps the record. */
export function useToken({ token_type, access_token }: TokenRecord) {
  session.basicAuthHeaderValue = `${token_type} ${access_token}`
}

export function storeToken(record: TokenRecord, store: Storage = localStorage) {
  for (const key of TOKEN_KEYS) store.setItem(key, record[key] ?? '')
  useToken(record)
}

export function dropToken(store: Storage = localStorage) {
  for (const key of TOKEN_KEYS) store.removeItem(key)
}

function readToken(store: Storage) {
  const [token_type, access_token, refresh_token] = TOKEN_KEYS.map(key => store.getItem(key) ?? '')
  return { token_type, access_token, refresh_token }
}

/** A sign-in as another pupil, kept until the app ends, goes before one's own. */
export function restoreToken() {
  const passing = readToken(sessionStorage)
  const record = isEmpty(passing.token_type) ? readToken(localStorage) : passing
  const eduyun = record.token_type === 'Eduyun' && !isEmpty(record.access_token)
  const whole = Object.values(record).every(value => !isEmpty(value))
  if (!eduyun && !whole) return null
  useToken(record)
  return record
}

/** The web server's own session would otherwise speak for the pupil who was here before. */
export function expireServerCookie() {
  // biome-ignore lint/suspicious/noDocumentCookie: old web views have no cookie store
  document.cookie = 'DUVURUDURED=;path=/;max-age=0'
}

export async function rememberLogin(username: string, password: string) {
  localStorage.setItem('username', username)
  await credentials.write(username, password)
}

export async function rememberedLogin() {
  return { username: localStorage.getItem('username') ?? '', password: await credentials.read() }
}

export async function forgetLogin() {
  localStorage.removeItem('username')
  await credentials.forget()
}

/** Gives up on every waiting request: each caller hears why, and the next refusal starts afresh. */
export function rejectWaiting(reason?: Failure) {
  for (const { reject, failure } of session.requestQueue.splice(0)) reject(reason ?? failure)
}
