import { currentTimestamp } from '@/core/util'
import { getCurrentFeedbackViewed } from './groups'
import type { DealData, GroupClock } from './records'

/** One clock for each group; the opening group's runs at once unless its answers are revealed. */
export function prepareTimeArray({ QuestionGroups, articleActiveIndex }: DealData): GroupClock[] {
  return QuestionGroups.map((group, index) => ({
    beginTime: index === articleActiveIndex && !getCurrentFeedbackViewed(group) ? currentTimestamp() : 0,
    endTime: 0,
    intervalTime: group.UserTimeSpent ?? 0,
  }))
}

/** Adds the seconds since the clock began; one that stands adds nothing. */
function stop(clock: GroupClock) {
  const now = currentTimestamp()
  if (clock.beginTime > 0 && now > clock.beginTime) clock.intervalTime += now - clock.beginTime
  clock.beginTime = clock.endTime = 0
}

/** Hands the time over from the group left to the one shown; without a group left it only stops. */
export function calculateUserSpendTime(clocks: GroupClock[], shown: number, left?: number) {
  stop(clocks[left ?? shown])
  if (left !== undefined) clocks[shown].beginTime = currentTimestamp()
  return clocks
}
