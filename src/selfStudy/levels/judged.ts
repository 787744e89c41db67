import { computed } from 'vue'
import type { TimedLevel } from './timedLevel'

/**
 * Keeps the answered question on the screen while its feedback is shown. The game itself has moved on by then, so that
 * nothing is lost when the app is closed.
 */
export function useJudged<Answer>(level: TimedLevel, current: () => Answer) {
  let judged = current()
  return {
    shown: computed(() => (level.feedback ? judged : current())),
    hold() {
      judged = current()
    },
  }
}
