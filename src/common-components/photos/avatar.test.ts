import { beforeEach, expect, test, vi } from 'vitest'
import { pressBack } from '@/core/backStack'
import { notices } from '@/core/notices'
import { keepFile } from '@/platform/filesWeb'
import { usePlatform } from '@/testing/platform'
import { texts } from '@/testing/seen'
import { changeAvatar } from './avatar'
import type { TakingPhotos } from './takingPhotos'

const platform = usePlatform()

beforeEach(async () => {
  notices.alerts.length = 0
  platform.signIn()
  await keepFile('photos/me.jpg', new Blob(['me'], { type: 'image/jpeg' }))
  return () => void vi.useRealTimers()
})

test.each<[string, () => unknown]>([
  ['the back button', pressBack],
  ['twenty seconds', () => vi.advanceTimersByTimeAsync(20_000)],
])('%s end the wait for a portrait on a dead line', async (_, end) => {
  platform.fail('/sec/resources/image', 200, { delay: 180_000 })
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const changed = changeAvatar({ take: async () => 'photos/me.jpg' } as TakingPhotos)
  await vi.waitFor(() => expect(platform.sent('/sec/resources/image')).toHaveLength(1))
  expect(notices.loading).toBe(true)
  await end()
  expect([await changed, notices.loading, texts()]).toEqual([undefined, false, ['图片上传失败']])
})
