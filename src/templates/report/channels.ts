import type { Channel, LaunchItem } from '@/common-components/homework/launchItem'
import type { ScoreRecord } from './scoreRecord'
import { type VideoRow, videoService } from './videoService'

/** What a report says about its lessons. */
export type LessonsRecord = Pick<ScoreRecord, 'subjectId' | 'MicroVideos'>

interface Rules {
  /** The bar at the foot says how the correction stands. */
  hasCorrection?: boolean
  /** Lists of homework hear of the correction when the report closes. */
  isListed?: boolean
  /** Has a record of its own, and goes on with more of the same. */
  isPractice?: boolean
  videos(item: LaunchItem, record: LessonsRecord): Promise<{ data: VideoRow[] }>
}

const { getHomeworkVideoList, getPlaylistVideoList, getErrorBookVideoList } = videoService
const homework: Rules = { hasCorrection: true, isListed: true, videos: getHomeworkVideoList }

/** What differs in a report by the way its test was opened. */
const CHANNELS: Partial<Record<Channel, Rules>> = {
  errorCorrection: homework,
  wechat_homework: { hasCorrection: true, videos: getHomeworkVideoList },
  playlist: { videos: getPlaylistVideoList },
  wechat_playlist: { videos: getPlaylistVideoList },
  weChat: { videos: async (_, { MicroVideos = [] }) => ({ data: MicroVideos }) },
  errorBook: { isPractice: true, videos: getErrorBookVideoList },
}

export const rulesOf = ({ channel }: LaunchItem) => CHANNELS[channel] ?? homework
