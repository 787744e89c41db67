import { currentTimestamp } from '@/core/util'
import { getCurrentFeedbackViewed } from './groups'
import type { DealData, GroupClock } from './records'

/** One clock for each group; the opening group's runs at once unless its answers are revealed. */
export function prepareTimeArray({ QuestionGroups, articleActiveIndex }: DealData): GroupClock[] {
  return QuestionGroups.map((group, index) => ({
    beginTime: index === articleActiveIndex && !getCurrentFeedbackViewed(group) ? currentTimestamp() : 0,
    intervalTime: group.UserTimeSpent ?? 0,
  }))
}

export function startClock(clock: GroupClock) {
  clock.beginTime = currentTimestamp()
}

/** Stops the clock of a group. A clock that stands already gains nothing. */
export function calculateUserSpendTime(clocks: GroupClock[], index: number) {
  const clock = clocks[index]
  const now = currentTimestamp()
  if (clock.beginTime > 0 && now > clock.beginTime) clock.intervalTime += now - clock.beginTime
  clock.beginTime = 0
}
