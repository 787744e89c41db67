import { expect, test } from 'vitest'
import { texts } from '@/testing/seen'
import type { Group } from '../player/questions/useGroup'
import { subtitleSwitch } from './subtitles'

test.each([
  ['homework', []],
  ['errorBook', ['该视频没有字幕版哦']],
])('a video without subtitles in %s', async (channel, told) => {
  const VideoInfo = { Subtitle: { Sid: null }, NoSubtitle: { Sid: 'dumplings' } }
  const player = { item: { channel }, dealData: { ShowSubTitle: true } }
  const events = subtitleSwitch({ player, article: { Video: { VideoInfo } } } as unknown as Group)
  await events.subtitle()
  await events.subtitle()
  expect([texts(), events.isSwitchChecked, events.isSwitchDisabled]).toEqual([told, false, true])
})
