import { computed } from 'vue'
import type { TimedLevel } from './timedLevel'

/**
 * What the pupil has answered stays in sight for as long as something is said about it. By then the game itself has
 * gone on, so that nothing is lost when the app is closed.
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
