import { expect, test, vi } from 'vitest'
import { device } from '@/platform/device'
import { canShare, sharePage } from '@/platform/share'
import { usePlatform } from '@/testing/platform'
import { runPage } from '@/testing/runPage'
import { motherDayController } from './motherDayController'

vi.mock('@/platform/share')

const platform = usePlatform()

test('the web page hears who looks at it, and how much room it has', () => {
  const { user } = platform.signIn()
  vi.spyOn(device, 'platform', 'get').mockReturnValue('Android')
  window.innerHeight = 640
  const { events } = runPage(motherDayController)
  expect(events.h5Url).toMatch(
    new RegExp(`/StaticPages/motherDay/index.html\\?userId=${user.ubuserId}&viewportHeight=596$`),
  )
})

test('friends are invited to a page that needs no sign-in', async () => {
  vi.mocked(canShare).mockResolvedValue(true)
  const { events } = runPage(motherDayController)
  events.goShare()
  events.share('weChatFriend')
  expect(events.isSharing).toBe(false)
  await vi.waitFor(() => expect(sharePage).toHaveBeenCalled())
  expect(vi.mocked(sharePage).mock.calls[0][0]).toMatchObject({
    title: '邀您参加Tolvane网母亲节活动',
    url: expect.stringMatching(/\/motherDay\/index_share.html$/),
  })
  await vi.waitFor(() =>
    expect(platform.sent('/burypoint')).toMatchObject([
      { body: { action: 'SHARE_TO_WECHAT', netType: 'MOTHERS_DAY_ACTIVITY_DETAIL' } },
    ]),
  )
})
