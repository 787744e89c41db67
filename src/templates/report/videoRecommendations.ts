import { reactive } from 'vue'
import type { LaunchItem } from '@/common-components/homework/launchItem'
import { collectionService, playMicroVideo } from '@/common-components/microVideo/microVideos'
import { oneAtATime } from '@/core/doubleTap'
import type { Failure } from '@/core/http'
import { showAlert } from '@/core/notices'
import { usePage } from '@/core/page'
import { isEmpty } from '@/core/util'
import { rulesOf } from './channels'
import type { VideoRow } from './videoService'

/** Short lessons on what the pupil got wrong in a test. */
export function videoRecommendations(item: LaunchItem, practiceSubject?: number) {
  const page = usePage()
  const [newestVideos, newestCollection] = [page.latest(), page.latest()]
  const { isPractice, videos } = rulesOf(item)

  const events = reactive({
    /** Null until the server has answered. */
    vedioList: null as VideoRow[] | null,
    failed: false,
    /** What the pupil has collected, here or elsewhere. */
    collectionList: [] as number[],
    load,
    toCollect: oneAtATime(toCollect),
    toPlayVedio: (video: VideoRow) => playMicroVideo(video, practiceSubject ?? video.subjectId),
  })

  async function getCollectVideoList() {
    try {
      events.collectionList = (await newestCollection(collectionService.getCollectionList())).data || []
    } catch (failure) {
      if ((failure as Failure).status !== -1) showAlert('提示', '获取收藏视频ID列表失败!')
    }
  }

  async function load() {
    events.failed = false
    if (isPractice && isEmpty(item.QuestionId)) {
      events.vedioList = []
      return
    }
    try {
      events.vedioList = (await newestVideos(videos(item))).data || []
    } catch {
      events.failed = true
    }
  }

  async function toCollect({ microVideoId }: VideoRow) {
    const isCollect = !events.collectionList.includes(microVideoId)
    try {
      await collectionService.collect(microVideoId, isCollect)
    } catch {
      return
    }
    showAlert('提示', isCollect ? '收藏成功' : '取消收藏成功')
    await getCollectVideoList()
  }

  page.on('updateVideoCollectStatus', getCollectVideoList)
  getCollectVideoList()
  load()
  return events
}
