import { useAnswer } from '@/common-components/useAnswer'
import { comSimListService } from './comSimListService'
import type { PaperItem } from './paperItem'

/** The pupil's last result on a paper beside those of everybody. */
interface PaperAnalysis {
  wholeLevels: { level: string; count: number }[]
  myLevel: string
  /** In per cent, kind by kind in both lists. */
  myAccuracies: { type: string; accuracy: number }[]
  avgAccuracies: { accuracy: number }[]
  myTotalSecond: number
  avgTotalSecond: number
  myTimeSpend: string
  avgTimeSpend: string
}

/** How far two times fill their bars, in per cent: the longer one all of it. */
export function timeBars(mine: number, average: number) {
  const longest = Math.max(mine, average)
  return [mine, average].map(seconds => (longest ? Math.round((100 * seconds) / longest) : 0))
}

export const usePaperAnalysis = ({ suitId, userId }: PaperItem) =>
  useAnswer(async () => (await comSimListService.getExercisesAnalysis<PaperAnalysis>(suitId, userId)).data)
