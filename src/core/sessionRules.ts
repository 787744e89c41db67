import { AxiosHeaders, type InternalAxiosRequestConfig } from 'axios'
import { isOwnServer, rootConfig, urlOf } from './config'
import { type Answer, client, type Failure, type SentRequest, send } from './http'
import { loginService } from './loginService'
import { globalNavigator } from './navigator'
import { loadingModal, showAlert } from './notices'
import {
  dropToken,
  forgetLogin,
  rejectWaiting,
  rememberedLogin,
  session,
  storeToken,
  type TokenRecord,
} from './session'
import { dropData, report } from './usage'
import { isEmpty } from './util'

/** Only our own servers see the pupil's token, and of them only the secured interfaces. */
function sign(request: InternalAxiosRequestConfig) {
  const { url = '' } = request
  const value = session.basicAuthHeaderValue
  if (rootConfig && value != null) {
    if (url.includes('sec') && isOwnServer(url)) request.headers.set('Authorization', value)
    else request.headers.delete('Authorization')
  }
  const tokenCall = ['accessToken', 'refreshToken'].find(word => url.includes(word))
  if (tokenCall && !url.includes(`?${tokenCall}`)) request.headers.delete('Authorization')
  return request
}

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

/** Their callers deal with a refusal themselves. */
const handlesRefusal = (url: string) =>
  [
    urlOf('baseHapPath', '/token/access'),
    urlOf('baseHapPath', '/token/refresh'),
    urlOf('appStudentBasePath', '/sec/changePasswordDirectly'),
    urlOf('appStudentBasePath', '/sec/forgetPassword'),
  ].some(address => url.includes(address))

/** Their callers deal with a missing network themselves. */
const handlesNoNetwork = (url: string) =>
  [
    urlOf('messageCenterBasePath', '/anonymous/records/ad'),
    urlOf('qdPath', `${rootConfig.appWebFolder}/chcp.json`),
    rootConfig.ipLookupUrl,
  ].some(address => address && url.includes(address))

const authorizationOf = ({ headers }: SentRequest) =>
  String(AxiosHeaders.from(headers as AxiosHeaders).get('Authorization') ?? '')

/** Which value took the place of an expired one, for the same pupil. */
const successors = new Map<string, string>()

/** A refusal may arrive late: only the pupil who asked gets the request repeated, never the next one. */
function isRenewed(authorization: string): boolean {
  const next = successors.get(authorization)
  return next !== undefined && (next === session.basicAuthHeaderValue || isRenewed(next))
}

function afterFailure(failure: Failure): Promise<Answer> {
  const { status, headers, request } = failure
  const { url } = request
  console.debug(`responseError:\nCode:${status}\nURL:${url.split('?')[0]}\nDate:${headers.date ?? ''}`)

  const authorization = authorizationOf(request)
  if (status === 401 && authorization.startsWith('Bearer') && !request.replayed && !handlesRefusal(url)) {
    const isLate = session.basicAuthHeaderValue !== authorization
    if (isLate && !isRenewed(authorization)) return Promise.reject(failure)
    if (isLate && !session.requestQueue.length) return replay(request)
    return new Promise((resolve, reject) => {
      session.requestQueue.push({ failure, request, resolve, reject })
      if (session.requestQueue.length === 1) renew()
    })
  }
  if (status === -1 && !handlesNoNetwork(url)) showAlert('提示', '网络异常~,操作失败')
  if (status === 401 && authorization && !authorization.startsWith('Bearer')) openPassThrough()
  return Promise.reject(failure)
}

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

const replay = (request: SentRequest) => send({ ...request, replayed: true })

/** Sends every waiting request again, in order; each caller gets the outcome of its own. */
export function replayWaiting() {
  for (const { request, resolve } of session.requestQueue.splice(0)) resolve(replay(request))
}

async function renew() {
  const expired = session.basicAuthHeaderValue
  try {
    const record = await newToken()
    // A logout or another sign-in came in between: the old session must not return.
    if (session.basicAuthHeaderValue !== expired) return rejectWaiting()
    if (!record) return loginAgain()
    storeToken(record)
    if (expired) successors.set(expired, session.basicAuthHeaderValue as string)
    replayWaiting()
  } catch (failure) {
    rejectWaiting(failure as Failure)
  }
}

/** Nothing when the server takes neither the refresh token nor the remembered login. */
async function newToken() {
  const refreshToken = localStorage.getItem('refresh_token') ?? ''
  const renewed = await unlessRefused(loginService.getAccessTokenByRefreshToken({ refreshToken }))
  if (renewed) return renewed
  dropToken()
  localStorage.removeItem('subject')

  const { username, password } = await rememberedLogin()
  if (isEmpty(username) || isEmpty(password)) return null
  const user = { username: username.replace(/\s/g, ''), password, identity: 'student' as const }
  const record = await unlessRefused(loginService.getAccessTokenByNameAndPwd(user))
  if (!record) await forgetLogin()
  return record
}

/** A moment without network must not sign the pupil out: only a refusal by the server does. */
async function unlessRefused(answer: Promise<Answer<TokenRecord>>) {
  try {
    return (await answer).data
  } catch (failure) {
    if (![400, 401, 403].includes((failure as Failure).status)) throw failure
    return null
  }
}

/** The overlay of the waiting request would cover the form; it comes back with the replay. */
async function loginAgain() {
  const covered = loadingModal.visible
  loadingModal.hide()
  const page = await globalNavigator.pushPage('pages/login', { data: { authorErrorLogin: true, covered } })
  if (!page) rejectWaiting()
}

export function installSessionRules() {
  client.interceptors.request.use(sign)
  client.interceptors.response.use(answer => {
    reportReturn(answer as unknown as Answer)
    return answer
  }, afterFailure)
}
