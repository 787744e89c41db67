import { watch } from 'vue'
import type { Test } from './buildTest'
import { getCurrentFeedbackViewed } from './groups'
import { GroupType } from './records'

/** Milliseconds between two counts: what an app has not counted when the system ends it is lost. */
const COUNT_EVERY = 3000

/** Not by `Date.now()`: the device's clock may be corrected in the middle of a test. */
const seconds = () => Math.round(performance.now() / 1000)

/**
 * Measures the time spent on each group. It and the countdown run while the pupil can answer what is on the
 * screen.
 */
export function runClocks(test: Test) {
  const { dealData, submitData, timer, isTimed, page } = test
  let since = seconds()

  function openGroup() {
    const group = test.activeGroup()
    const answers = test.submitGroupOf(group)
    const stands =
      !test.isInSight.value ||
      test.isCovered.value ||
      test.isLeaving.value ||
      submitData.IsAssessmentCompleted ||
      group.GroupType === GroupType.dictationPreview ||
      getCurrentFeedbackViewed(group) ||
      (answers && test.checking.has(answers))
    return stands ? undefined : group
  }

  /** Adds the time since the last call to this group, which was open until now. */
  function count(group: ReturnType<typeof openGroup>) {
    const answers = group && test.submitGroupOf(group)
    if (answers) answers.UserTimeSpent = (answers.UserTimeSpent ?? 0) + seconds() - since
    since = seconds()
  }

  function handOver(shown: ReturnType<typeof openGroup>, left: typeof shown) {
    count(left)
    const { status } = timer
    // The countdown of a correction begins when the pupil first moves on.
    const canGoOn = status === 'pause' || (status === 'init' && dealData.lastActiveIndex !== undefined)
    if (!shown && status === 'play') timer.pause()
    if (shown && isTimed && canGoOn) timer.play()
  }

  page.untilGone(watch(openGroup, handOver, { flush: 'sync', immediate: true }))
  page.every(COUNT_EVERY, () => count(openGroup()))
}
