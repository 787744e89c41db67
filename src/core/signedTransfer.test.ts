import { beforeEach, expect, test, vi } from 'vitest'
import { files } from '@/platform/files'
import { keepFile } from '@/platform/filesWeb'
import { usePlatform } from '@/testing/platform'
import { rootConfig, urlOf } from './config'
import { userService } from './loginService'
import { session, storeToken } from './session'
import { signedTransfer } from './signedTransfer'

const platform = usePlatform()
const PHOTO = 'photos/1.jpg'

beforeEach(async () => {
  vi.spyOn(console, 'debug').mockReturnValue()
  const [pupil] = platform.state.pupils
  storeToken({ refresh_token: '', ...platform.state.sessions.open(pupil) })
  await keepFile(PHOTO, new Blob(['picture'], { type: 'image/jpeg' }))
})

const uploadPhoto = () =>
  signedTransfer.upload(PHOTO, urlOf('preparationResourcePath', rootConfig.storageLocationCode_ocr))
const authorizations = (part: string) => platform.sent(part).map(({ authorization }) => authorization)

test('photographs that meet an expired token share one renewal with the requests, and arrive', async () => {
  platform.expireTokens()
  const [first, second, user] = await Promise.all([uploadPhoto(), uploadPhoto(), userService.getUser()])
  expect(platform.sent('/token/refresh')).toHaveLength(1)
  expect(user.status).toBe(200)

  const ids = [first, second].map(({ response }) => JSON.parse(response).resourceId)
  expect(new Set(ids).size).toBe(2)
  const resource = await platform.fetch(urlOf('resourcePath', '/static/trx/resource', { resourceId: ids[0] }))
  expect([resource.headers.get('Content-Type'), await resource.text()]).toEqual(['image/jpeg', 'picture'])
})

test('a renewal that fails, and a second refusal, go to the caller', async () => {
  platform.fail('/zuul/', 401, { times: 2 })
  await expect(uploadPhoto()).rejects.toMatchObject({ status: 401 })
  expect(authorizations('/zuul/')).toHaveLength(2)

  platform.expireTokens()
  platform.fail('/token/refresh', 0)
  await expect(uploadPhoto()).rejects.toMatchObject({ status: 401 })
  expect(authorizations('/zuul/')).toHaveLength(3)
})

test.each([401, 403])(
  'a secured download that is refused with %i is tried again with a new token',
  async status => {
    platform.fail('/secured/', status)
    const before = session.basicAuthHeaderValue
    await signedTransfer.download(
      urlOf('cdnResourcePath', '/resource', { resourceId: 'phonetic-cat' }),
      'cat.mp3',
    )
    expect((await files.resolve('cat.mp3')).size).toBeGreaterThan(1000)
    expect(authorizations('/secured/')).toEqual([before, session.basicAuthHeaderValue])
  },
)

test('other servers and open resources see no token, and their refusals renew none', async () => {
  platform.fail('/resource', 403, { times: 3 })
  const elsewhere = 'https://elsewhere.example/sec/resource'
  await expect(signedTransfer.download(elsewhere, 'a')).rejects.toMatchObject({ status: 403 })
  await expect(signedTransfer.upload(PHOTO, elsewhere)).rejects.toMatchObject({ status: 403 })
  const open = urlOf('resourcePath', '/static/trx/resource', { resourceId: 'a1' })
  await expect(signedTransfer.download(open, 'a')).rejects.toMatchObject({ status: 403 })
  expect(authorizations('/')).toEqual([null, null, null])
})
