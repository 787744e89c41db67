import { beforeEach, expect, test, vi } from 'vitest'
import { userInformationService } from '@/common-components/userInformationService'
import { broadcast } from '@/core/broadcast'
import { notices } from '@/core/notices'
import { usePage } from '@/core/page'
import * as photoAlbum from '@/platform/photoAlbum'
import { canShare, sharePage } from '@/platform/share'
import { usePlatform } from '@/testing/platform'
import { runPage } from '@/testing/runPage'
import { texts } from '@/testing/seen'
import { overlayRow } from './overlays'
import { wechatFamily } from './wechatFamily'

vi.mock('@/platform/share')

const platform = usePlatform()
const DAY = 24 * 3600 * 1000
let leave = () => {}

beforeEach(() => {
  notices.alerts = []
  vi.useFakeTimers()
  platform.signIn()
  return () => {
    leave()
    vi.useRealTimers()
  }
})

function open(experienceLevel: number | string = 5) {
  const overlays = overlayRow()
  overlays.begin()
  const rank = { experienceLevel, experienceValue: 0, nextExperienceValue: 0 }
  const run = runPage(() => wechatFamily(usePage(), overlays, () => rank))
  leave = run.leave
  return { events: run.events, shown: overlays.shown }
}

test.each([
  { case: 'a new pupil of level 5', level: 5, shown: 'wechatFamily' },
  { case: 'level 4', level: 4 },
  { case: 'parents who are there already, told late', level: 5, familyBound: true },
  { case: 'an invitation put off 13 days ago', level: 5, closed: 13 },
  { case: 'one put off 15 days ago', level: 5, closed: 15, shown: 'wechatFamily' },
])('$case', async ({ level, familyBound = false, closed, shown }) => {
  vi.spyOn(userInformationService, 'getBoundWechat').mockImplementation(async () => {
    await new Promise(wait => setTimeout(wait, 500))
    return { status: 200, headers: {}, data: { result: familyBound } }
  })
  if (closed) localStorage.setItem('WeChatFamilyDigLeaveTime', String(Date.now() - closed * DAY))
  const home = open(level)
  home.events.inviteParents()
  await vi.advanceTimersByTimeAsync(1000)
  expect(home.shown.value).toBe(shown)
  if (closed !== 13) return
  await vi.advanceTimersByTimeAsync(DAY)
  expect(home.shown.value).toBe('wechatFamily')
})

test('the album answers when the picture is there; a failure leaves the invitation open', async () => {
  const save = vi.spyOn(photoAlbum, 'saveToPhotoAlbum').mockRejectedValueOnce(new Error('没有权限'))
  const { events, shown } = open()
  broadcast('WeChatFamilyDigShow')
  await events.saveToPhotoAlbum()
  expect(texts()).toEqual(['保存失败~没有权限'])
  notices.alerts = []
  expect(shown.value).toBe('wechatFamily')

  save.mockResolvedValueOnce()
  await events.saveToPhotoAlbum()
  expect(texts()).toEqual(['已保存至系统相册'])
  notices.alerts = []
  expect(shown.value).toBeUndefined()
})

test('a shared invitation names the pupil, and is not repeated for two weeks', async () => {
  vi.mocked(canShare).mockResolvedValueOnce(true).mockResolvedValueOnce(false)
  localStorage.setItem('userid', '710301')
  const { events, shown } = open()
  broadcast('WeChatFamilyDigShow')
  const now = Date.now()
  events.shareMe()
  events.wechatFamilyShare('weChatFriend')
  await vi.waitFor(() => expect(sharePage).toHaveBeenCalled())
  expect(vi.mocked(sharePage).mock.calls[0][0].url).toMatch(/\/www\/#\/weChatFamilyShare\?userId=710301$/)
  expect(shown.value).toBeUndefined()
  expect(Number(localStorage.getItem('WeChatFamilyDigLeaveTime'))).toBe(now)

  events.wechatFamilyShare('QQ')
  await vi.waitFor(() => expect(texts()).toEqual(['尚未安装QQ客户端']))
})
