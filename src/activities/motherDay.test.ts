import { expect, test, vi } from 'vitest'
import { device } from '@/platform/device'
import { weChat } from '@/platform/share'
import { usePlatform } from '@/testing/platform'
import { runPage } from '@/testing/runPage'
import { motherDayController } from './motherDayController'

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
  vi.spyOn(weChat, 'isInstalled').mockResolvedValue(true)
  const sent = vi.spyOn(weChat, 'shareWebPage').mockResolvedValue()
  const { events } = runPage(motherDayController)
  events.goShare()
  events.share('weChatFriend')
  expect(events.isSharing).toBe(false)
  await vi.waitFor(() => expect(sent).toHaveBeenCalled())
  const [page, scene] = sent.mock.calls[0]
  expect(page).toMatchObject({
    title: '邀您参加Tolvane网母亲节活动',
    image: expect.stringMatching(/\/StaticImages\/tolvanenetwechat.png$/),
    url: expect.stringMatching(/\/motherDay\/index_share.html$/),
  })
  expect(scene).toBe('chat')
  await vi.waitFor(() =>
    expect(platform.sent('/burypoint')).toMatchObject([
      { body: { action: 'SHARE_TO_WECHAT', netType: 'MOTHERS_DAY_ACTIVITY_DETAIL' } },
    ]),
  )
})
