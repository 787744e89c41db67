import { afterEach, expect, test, vi } from 'vitest'
import { baiduCloudConfig } from '../public/config/ClientConfig.json'
import { BaiduStorage } from '../src/core/objectStorage'
import { createPlatform } from './platform'

afterEach(() => void vi.useRealTimers())

test.each([
  { what: 'the right signature', status: 404 },
  { what: "another key's signature", account: { sk: 'guessed' }, status: 403 },
  { what: "another bucket's signature", account: { address: '/storage/writing' }, status: 403 },
  { what: 'a signature that is too old', delay: 1801, status: 403 },
])('a delete of nothing with $what answers $status', async ({ account, delay = 0, status }) => {
  vi.useFakeTimers({ toFake: ['Date'] })
  const platform = createPlatform()
  vi.stubGlobal('fetch', (path: string, request: RequestInit) => {
    vi.advanceTimersByTime(delay * 1000)
    return platform.fetch(`http://localhost${path}`, request)
  })
  const storage = new BaiduStorage({ ...baiduCloudConfig, ...account })
  await expect(storage.deleteBlob('/studentvoice/resources/a/a1')).rejects.toMatchObject({ status })
})
