import { isOwnServer, rootConfig, urlOf } from './config'
import {
  type Answer,
  type Failure,
  followRules,
  isRefusal,
  NO_ANSWER,
  type SentRequest,
  transmit,
} from './http'
import { loginService } from './loginService'
import { globalNavigator } from './navigator'
import { notices, tellOutage } from './notices'
import {
  dropToken,
  forgetLogin,
  isCurrent,
  ownStoredToken,
  rememberedLogin,
  renewToken,
  session,
  type TokenRecord,
} from './session'
import { dropData, report } from './usage'
import { isEmpty } from './util'

/** Their callers deal with a refusal themselves. */
const handlesRefusal = (url: string) =>
  ['/sec/changePasswordDirectly', '/sec/forgetPassword'].some(path =>
    url.includes(urlOf('appStudentBasePath', path)),
  )

/** Their callers deal with a missing network themselves, or need not know. */
const handlesNoNetwork = (url: string) =>
  [
    urlOf('messageCenterBasePath', '/anonymous/records/ad'),
    urlOf('qdPath', `${rootConfig.appWebFolder}/chcp.json`),
    urlOf('qdPath', '/api/burypoint/'),
    rootConfig.ipLookupUrl,
  ].some(address => address && url.includes(address))

/** The value that signs a request to this address: only the secured interfaces of our own servers see the token. */
export function authorizationFor(url: string) {
  const isSecured = url.includes('sec') && isOwnServer(url) && !/[^?](access|refresh)Token/.test(url)
  return isSecured ? session.basicAuthHeaderValue : undefined
}

function transmitSigned(request: SentRequest) {
  const headers = new Headers(request.headers)
  if (session.basicAuthHeaderValue !== undefined) headers.delete('Authorization')
  const authorization = authorizationFor(request.url)
  if (authorization !== undefined) headers.set('Authorization', authorization)
  return transmit({ ...request, headers })
}

/**
 * The way of every request: a token that has run out is renewed, and the answer reaches only the pupil who
 * asked. For whoever has signed in meanwhile there is none.
 */
async function send(request: SentRequest): Promise<Answer> {
  const { url, signal } = request
  const authorization = authorizationFor(url)
  let answer = await transmitSigned(request)
  if (answer.status === 401 && authorization && !handlesRefusal(url)) {
    const status = await renewal(authorization)
    answer = status === 200 ? await transmitSigned(request) : { ...answer, status }
  }
  if (authorization !== undefined && !isCurrent(authorization)) answer = NO_ANSWER
  else if (answer.status !== -1) notices.offline = false
  else if (!signal?.aborted && !handlesNoNetwork(url)) tellOutage()

  const { status, headers } = answer
  if (status >= 200 && status < 300) {
    reportReturn(answer)
    return answer
  }
  console.debug(`responseError:\nCode:${status}\nURL:${url.split('?')[0]}\nDate:${headers.date ?? ''}`)
  throw { ...answer, request } satisfies Failure
}

export const installSessionRules = () => followRules(send)

function reportReturn({ status, headers }: Answer) {
  if (!session.resume || !headers.date) return
  session.resume = false
  Object.assign(dropData, {
    action: 'RESUME',
    actionTime: Date.parse(headers.date),
    success: 1,
    errorCode: status,
  })
  report(dropData)
}

let running: Promise<number> | undefined

/** How the renewal ends that a refused request has to wait for: with 200, or with what stood in its way. */
function renewal(authorization: string): number | Promise<number> {
  if (!isCurrent(authorization)) return 401
  if (!authorization.startsWith('Bearer')) {
    openPassThrough()
    return 401
  }
  const isLate = authorization !== session.basicAuthHeaderValue
  if (isLate && !running) return 200
  running ??= renew()
    .catch(({ status = -1 }: Partial<Failure>) => status)
    .finally(() => {
      running = undefined
    })
  return running
}

/**
 * For transfers that are refused with 401 or 403: waits for the renewal under way or starts one. True when the
 * pupil whose request this value signed has a newer token now.
 */
export const newTokenFor = async (authorization: string) => (await renewal(authorization)) === 200

async function renew(): Promise<number> {
  const expired = session.basicAuthHeaderValue
  const stored = ownStoredToken()
  if (stored) {
    const record = await newToken(stored.refresh_token)
    if (session.basicAuthHeaderValue !== expired) return 401
    // Another tab was quicker.
    if (ownStoredToken()?.refresh_token !== stored.refresh_token) return renew()
    if (record !== null) {
      renewToken(record)
      return 200
    }
    dropToken()
    localStorage.removeItem('subject')
    forgetLogin()
  }
  return (await signInAgain()) ? 200 : 401
}

/** Nothing when the server takes neither the refresh token nor the remembered login. */
async function newToken(refreshToken: string) {
  const renewed = await unlessRefused(loginService.getAccessTokenByRefreshToken({ refreshToken }))
  if (renewed !== null) return renewed
  const { username, password } = await rememberedLogin()
  if (isEmpty(username) || isEmpty(password)) return null
  const user = { username: username.replace(/\s/g, ''), password, identity: 'student' as const }
  return unlessRefused(loginService.getAccessTokenByNameAndPwd(user))
}

async function unlessRefused(answer: Promise<Answer<TokenRecord>>) {
  try {
    return (await answer).data
  } catch (failure) {
    if (!isRefusal(failure)) throw failure
    return null
  }
}

/** Opens the login above the page. Resolves to whether the same pupil goes on. */
const signInAgain = () =>
  new Promise<boolean>(resolve => {
    const data = { authorErrorLogin: true, signedInAgain: resolve }
    globalNavigator.pushPage('pages/login', { data }).then(page => page ?? resolve(false))
  })

let passThroughOpens = false

/** A sign-in as another pupil has run out: its owner chooses again. */
async function openPassThrough() {
  const role = sessionStorage.getItem('loginRole')
  const open = ['pages/throughMode', 'pages/throughAccount'].includes(globalNavigator.topPage?.path ?? '')
  if (!role || open || passThroughOpens) return
  passThroughOpens = true
  if (role === 'user_mock&student') await globalNavigator.pushPage('pages/throughMode')
  else await globalNavigator.replacePage('pages/throughAccount')
  passThroughOpens = false
}
