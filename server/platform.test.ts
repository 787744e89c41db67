import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createPlatform } from './platform'
import type { TokenRecord } from './sessions'

const platform = createPlatform({ tokenSeconds: 60 })

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'] })
  platform.reset()
})
afterEach(() => void vi.useRealTimers())

const post = (path: string, body: unknown) =>
  platform.fetch(`http://localhost${path}`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(body),
  })
const signIn = (username = 'nibbo2027', password = 'Nibbo2027') =>
  post('/api/zauth/v1/token/access', { username, password, identity: 'student' })
const renew = (refreshToken?: string) => post('/api/zauth/v1/token/refresh', { refreshToken })
const getUser = ({ token_type, access_token }: TokenRecord) =>
  platform.fetch('http://localhost/api/user-profile/v1/sec/users?identity=student', {
    headers: { Authorization: `${token_type} ${access_token}` },
  })

test.each([
  ['nibbo2027', 200],
  ['NIBBO2027', 200],
  ['13800000001', 200],
  ['', 401],
  ['nobody', 401],
  ['liusiyuan', 400],
  ['zhoumingxuan', 400],
  ['linlaoshi', 403],
])('signing in as "%s" answers %i', async (username, status) => {
  expect((await signIn(username)).status).toBe(status)
})

test('an access token lasts as long as it was given, and a renewal brings a new one', async () => {
  const first: TokenRecord = await (await signIn()).json()
  expect(await (await getUser(first)).json()).toMatchObject({ fullName: '倪小波' })

  vi.advanceTimersByTime(60_000)
  expect((await getUser(first)).status).toBe(401)

  const second: TokenRecord = await (await renew(first.refresh_token)).json()
  expect((await getUser(second)).status).toBe(200)
  expect((await renew(first.refresh_token)).status).toBe(401)

  platform.expireTokens()
  platform.expireRefreshTokens()
  expect((await getUser(second)).status).toBe(401)
  expect((await renew(second.refresh_token)).status).toBe(401)
})

test('five wrong passwords lock the account for a quarter of an hour', async () => {
  for (let count = 0; count < 5; count++) expect((await signIn('nibbo2027', 'wrong')).status).toBe(401)

  const unlockTime = Date.now() + 15 * 60_000
  const refused = await signIn()
  expect(refused.status).toBe(400)
  expect(await refused.json()).toEqual({ code: '01400999', extras: { unlockTime } })

  vi.setSystemTime(unlockTime)
  expect((await signIn()).status).toBe(200)
})

test('only the answers that were told to fail do so', async () => {
  platform.fail('/token/access', 500, { times: 2, body: { message: 'busy' } })
  platform.fail('/token/refresh', 0)

  expect(await (await signIn()).json()).toEqual({ message: 'busy' })
  expect((await signIn()).status).toBe(500)
  expect((await signIn()).status).toBe(200)
  await expect(renew('any')).rejects.toThrow()

  platform.fail('/token/access', 200, { delay: 30 })
  const late = signIn()
  expect(await Promise.race([late, signIn('nobody')])).toHaveProperty('status', 401)
  expect(await (await late).json()).toHaveProperty('access_token')
  expect((await renew('any')).status).toBe(401)
  expect(platform.received.at(-1)).toMatchObject({ method: 'POST', body: { refreshToken: 'any' } })
})
