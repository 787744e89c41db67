import { beforeEach, expect, test, vi } from 'vitest'
import { chosenSubjects } from '@/common-components/chosenSubjects'
import { broadcast, listen } from '@/core/broadcast'
import { globalNavigator } from '@/core/navigator'
import { notices } from '@/core/notices'
import { stubPages } from '@/testing/pages'
import { usePlatform } from '@/testing/platform'
import { runPage } from '@/testing/runPage'
import { texts } from '@/testing/seen'
import { microSuggestionController } from './microSuggestionController'
import { microVideoController } from './microVideoController'
import { microVideoPlayerController } from './microVideoPlayerController'
import { addToHistory, readHistory } from './searchHistory'

const platform = usePlatform()
let leave = () => {}

beforeEach(() => {
  localStorage.clear()
  platform.signIn()
  notices.alerts = []
  return () => leave()
})

async function openVideos() {
  const run = runPage(microVideoController)
  leave = run.leave
  const { events } = run
  await events.list.nextPage()
  await vi.waitFor(() => expect(events.recommendVideos).toHaveLength(4))
  return events
}

test('a video has one heart, wherever it stands', async () => {
  const events = await openVideos()
  const [recommended] = events.recommendVideos
  const inList = events.list.rows.find(({ microVideoId }) => microVideoId === recommended.microVideoId)
  await events.toCollect(recommended)
  expect(inList?.collect).toBe(true)
  expect(texts()).toEqual(['收藏成功'])

  platform.fail('/videos/collection', 500)
  await events.toCollect(recommended)
  expect([recommended.collect, inList?.collect]).toEqual([true, true])
  broadcast('updateVideoCollectStatus', [{ microVideoId: recommended.microVideoId, collect: false }])
  expect([recommended.collect, inList?.collect]).toEqual([false, false])
})

test('without the list of hearts the videos show all the same', async () => {
  platform.fail('/getCollectionList', 500)
  const events = await openVideos()
  expect(events.list).toMatchObject({ failed: false, rows: { length: 20 } })
})

test('each filter takes the place of the one before', async () => {
  const events = await openVideos()
  const asked = () => platform.sent('/videosOpting').at(-1)?.query
  const shown = () => vi.waitFor(() => expect(events.list).toMatchObject({ busy: false }))

  events.sections[0].choose(1)
  expect(events.list.rows).toEqual([])
  await shown()
  expect(asked()).toMatchObject({ collectFlag: '1', taxonomyId: '-1' })

  await events.goSeleteList()
  events.sections[1].choose(0)
  await shown()
  expect(asked()).toMatchObject({ collectFlag: '-1', taxonomyId: '700' })

  const stack = stubPages()
  await events.microSerach()
  const { search } = stack[1].data as { search(keyword: string): void }
  search('A & B = 50%')
  await shown()
  expect(asked()).toMatchObject({ searchText: 'A & B = 50%', taxonomyId: '-1', pageSize: '20' })
  events.clearOption()
  await shown()
  expect(asked()).not.toHaveProperty('searchText')
})

test('another subject is remembered and brings its own videos', async () => {
  const events = await openVideos()
  await vi.waitFor(() => expect(events.subject.title).toBe('英语'))
  events.changeSubject(events.otherSubjects[0])
  await vi.waitFor(() => expect(events.list.rows).toHaveLength(8))
  expect(chosenSubjects().microVideo?.title).toBe('数学')
})

test('the last ten keywords are kept, none twice', () => {
  for (const word of 'a b c d e f g h i j k c'.split(' ')) addToHistory(word)
  expect(readHistory().join('')).toBe('ckjihgfedb')
})

const FIRST = { microVideoId: 40118, videoId: 'v1', subjectId: 1 }

function openPlayer(data = {}) {
  document.body.innerHTML = '<div id="microVideoPlayer"></div>'
  window.polyvObject = () => ({ videoPlayer: () => ({ j2s_pauseVideo: vi.fn() }) })
  const run = runPage(microVideoPlayerController, { ...FIRST, ...data })
  leave = run.leave
  return run
}

test('views are counted once a start, in the list that the video was opened from, too', async () => {
  const updateMicroVideoDataCount = vi.fn()
  const { events } = openPlayer({ updateMicroVideoDataCount })
  window.s2j_onPlayStart?.('v1')
  window.s2j_onPlayStart?.('v1')
  await vi.waitFor(() => expect(events.related?.length).toBeGreaterThan(0))
  expect(updateMicroVideoDataCount).toHaveBeenCalledTimes(1)
  expect(platform.sent('/videos/play/40118')).toHaveLength(1)
})

test('a refused thumb and heart go back, and the pages below learn what was collected', async () => {
  const { events, leave: close } = openPlayer()
  const video = await vi.waitFor(() => {
    expect(events.related?.length).toBeGreaterThan(0)
    return events.video as NonNullable<typeof events.video>
  })
  const before = events.complimentCount
  const liked = events.support()
  expect(events.complimentCount).toBe(before + 1)
  await liked
  platform.fail('/videos/compliment', 500)
  await events.support()
  expect(events.complimentCount).toBe(before + 1)

  const heard: unknown[] = []
  const stop = listen('updateVideoCollectStatus', changes => heard.push(...changes))
  platform.fail('/videos/collection', 500)
  const [other] = events.related ?? []
  await events.changeCollect(other)
  await events.changeCollect(video)
  close()
  stop()
  expect(heard).toEqual([
    { microVideoId: other.microVideoId, collect: false },
    { microVideoId: 40118, collect: false },
  ])
})

test.each([
  [404, '该视频处于未发布或已被删除！'],
  [500, '数据加载失败！'],
])('a video that answers %s says why it closes', async (status, text) => {
  const close = vi.spyOn(globalNavigator, 'close').mockResolvedValue(undefined)
  platform.fail('/videos/40118', status)
  const { page } = openPlayer()
  await vi.waitFor(() => expect(texts()).toEqual([text]))
  expect(close).toHaveBeenCalledWith(page, undefined)
})

test.each([
  ['　\n ', '输入内容不能为空', 0],
  ['好'.repeat(201), '评论内容不能超过200字！', 0],
  ['好'.repeat(200), '评论成功', 1],
])('the comment "%.4s…" is answered with "%s"', async (text, answer, sent) => {
  const run = runPage(microSuggestionController, FIRST)
  leave = run.leave
  run.events.suggestion = text
  await run.events.submitSuggestion()
  expect(texts()).toEqual([answer])
  expect(platform.sent('/videos/comment')).toHaveLength(sent)
})
