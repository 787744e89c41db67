import { credentials } from '@/platform/credentials'
import type { User } from './appState'
import { keep } from './storedRecord'
import { isEmpty } from './util'

export interface TokenRecord {
  token_type: string
  access_token: string
  refresh_token: string
  /** Names the sign-in that the token came from. A renewed token keeps it, so that every tab knows whose it is. */
  signIn?: string
}

export const session = {
  /** The Authorization header of all requests: token type, blank, access token. Empty after logout. */
  basicAuthHeaderValue: undefined as string | undefined,
  /** True from a return to the foreground until the next answer, which reports it. */
  resume: false,
}

const TOKEN_KEYS = ['token_type', 'access_token', 'refresh_token', 'signIn'] as const

/** The sign-in that each Authorization header belongs to. */
const signIns = new Map<string | undefined, string | undefined>()
const currentSignIn = () => signIns.get(session.basicAuthHeaderValue)

/** Whether the pupil whose request had this Authorization header is still signed in. */
export const isCurrent = (authorization: string) =>
  authorization === session.basicAuthHeaderValue || signIns.get(authorization) === currentSignIn()

/** The Authorization header for this token. */
export function authorizationOf({ token_type, access_token }: Partial<TokenRecord>) {
  if (isEmpty(access_token)) throw new Error('The record holds no token')
  return `${token_type} ${access_token}`
}

/** Signs the requests from now on. */
function signWith({ signIn = String(Math.random()), ...token }: Partial<TokenRecord>) {
  session.basicAuthHeaderValue = authorizationOf(token)
  signIns.set(session.basicAuthHeaderValue, signIn)
}

/** Stores a new sign-in. The pupil's own one ends a sign-in as another pupil, which is in the session storage. */
export function storeToken(record: TokenRecord, store: Storage = localStorage) {
  signWith(record)
  if (store === localStorage) dropToken(sessionStorage)
  const kept = { ...record, signIn: currentSignIn() }
  for (const key of TOKEN_KEYS) keep(key, kept[key] ?? '', store)
}

/** Stores a new token of the same pupil. */
export const replaceToken = (record: TokenRecord) => storeToken({ ...record, signIn: currentSignIn() })

export function dropToken(store: Storage = localStorage) {
  for (const key of TOKEN_KEYS) store.removeItem(key)
}

function readToken(store: Storage) {
  const [token_type, access_token, refresh_token, signIn] = TOKEN_KEYS.map(key => store.getItem(key) ?? '')
  return { token_type, access_token, refresh_token, signIn }
}

/** The stored token, unless another tab has replaced it by that of another sign-in. */
export function ownStoredToken() {
  const record = readToken(localStorage)
  return record.signIn === (currentSignIn() ?? '') ? record : null
}

/** Reads the stored session. A sign-in as another pupil, kept until the app ends, comes before the pupil's own. */
export function restoreToken() {
  const passing = readToken(sessionStorage)
  const record = isEmpty(passing.token_type) ? readToken(localStorage) : passing
  const { token_type, access_token, refresh_token } = record
  const needed = token_type === 'Eduyun' ? [access_token] : [token_type, access_token, refresh_token]
  if (needed.some(isEmpty)) return null
  signWith(record)
  return record
}

/** Nobody is signed in from now on. */
export function signOut() {
  dropToken()
  dropToken(sessionStorage)
  session.basicAuthHeaderValue = ''
}

/** Deletes the web server's session cookie, which would still stand for the former pupil. */
export function expireServerCookie() {
  // biome-ignore lint/suspicious/noDocumentCookie: old web views have no cookie store
  document.cookie = 'DUVURUDURED=;path=/;max-age=0'
}

/**
 * The login that the device signs in with by itself. It always belongs to the pupil who is signed in, or was last.
 *
 * Written by: a sign-in by password, a registration, a change of the own password or phone number.
 * Password forgotten, name kept: logout, a forced change of the password, a forgotten one set anew.
 * Both forgotten: a login that is refused or has no rights, and whenever another pupil comes in without a password.
 */
export async function rememberLogin(username: string, password: string) {
  // A device that won't keep the new password must not try the old one with this name.
  await forgetLogin()
  keep('username', username)
  await credentials.write(password)
}

export async function rememberedLogin() {
  return { username: localStorage.getItem('username') ?? '', password: await credentials.read() }
}

export const isNameOf = (typed: string, { username, cellNumber }: Partial<User>) =>
  typed !== '' && (typed.toUpperCase() === username?.toUpperCase() || typed === cellNumber)

/** The remembered login, unless it is another pupil's. */
export async function rememberedLoginOf(user: Partial<User>) {
  const login = await rememberedLogin()
  return isNameOf(login.username, user) ? login : null
}

export async function forgetLogin() {
  localStorage.removeItem('username')
  await credentials.forget()
}

const AGREED = 'isAgreeUserInstructionStudent'

export const hasAgreed = () => !isEmpty(localStorage.getItem(AGREED))
export const agree = () => keep(AGREED, 'true')

/** Whether the login page can be skipped: it asks for whatever is missing here. */
export function mayEnter({ cellNumber, changePasswordOnLogon }: User) {
  if (localStorage.getItem('token_type') === 'Eduyun') return true
  return hasAgreed() && !isEmpty(cellNumber) && !changePasswordOnLogon
}
