import type { AchievementRow } from '@/common-components/userInformationService'

export interface Achievement extends AchievementRow {
  /** With one decimal at most. */
  percent: number
  /** The ring around the badge: the stage that the pupil has come to. */
  percentImage?: 30 | 60 | 100
}

export function withProgress(row: AchievementRow): Achievement {
  const { completedCount, totalCount, status } = row
  const done = totalCount ? Math.floor((1000 * completedCount) / totalCount) / 10 : 0
  return {
    ...row,
    // Shows at least 1% once the pupil has begun.
    percent: done < 1 ? Math.min(status, 1) : done,
    percentImage: ([30, 60, 100] as const).find(stage => done <= stage),
  }
}
