import { beforeEach, expect, test, vi } from 'vitest'
import type { CountedTarget } from '@/common-components/dialogs/sharing'
import { notices } from '@/core/notices'
import { dropData } from '@/core/usage'
import { canShare, sharePage } from '@/platform/share'
import { usePlatform } from '@/testing/platform'
import { texts } from '@/testing/seen'
import { share } from './share'

vi.mock('@/platform/share')

const platform = usePlatform()
const course = { courseId: 61023, sessionId: 860142 }

beforeEach(() => {
  notices.alerts = []
})

test.each<[CountedTarget, string, string]>([
  ['weChatFriend', '请安装微信', 'SHARE_TO_WECHAT'],
  ['friendCircle', '请安装微信', 'SHARE_TO_WECHAT_MOMENTS'],
  ['QQ', '请安装QQ', 'SHARE_TO_QQ'],
])('%s: a missing app is named, the tap is reported all the same', async (target, text, action) => {
  dropData.netType = 'WIFI'
  share(target, course)
  await vi.waitFor(() => expect(texts()).toEqual([text]))
  await vi.waitFor(() =>
    expect(platform.sent('/burypoint')).toMatchObject([
      { body: { action, netType: 'MOTHERS_DAY_PRACTICE_SCOREINFO' } },
    ]),
  )
  expect(dropData.netType).toBe('WIFI')
})

test('the link leads to the public page of this class', async () => {
  vi.mocked(canShare).mockResolvedValue(true)
  share('friendCircle', course)
  await vi.waitFor(() => expect(sharePage).toHaveBeenCalled())
  const [page] = vi.mocked(sharePage).mock.calls[0]
  expect(page.url).toMatch(/\/static_res\/pages\/StudentShare\/www\/#\/studentShare\/61023\/860142$/)
})

test('QQ may refuse', async () => {
  vi.mocked(canShare).mockResolvedValue(true)
  vi.mocked(sharePage).mockRejectedValue(new Error('no room'))
  share('QQ', course)
  await vi.waitFor(() => expect(texts()).toEqual(['分享失败']))
})
