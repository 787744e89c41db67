import { until } from '@vueuse/core'
import type { PageLife } from '@/core/page'
import type { OverlayRow } from './overlays'

/** Lets other rooms ask on the home page, one question after the other and none above a dialog of home. */
export function inTurn({ isInFront }: PageLife, overlays: OverlayRow) {
  let last: Promise<unknown> = Promise.resolve()

  return (ask: () => Promise<unknown>) => {
    last = last.then(async () => {
      overlays.open('question')
      await until(() => isInFront.value && overlays.shown.value).toBe('question')
      await ask().catch(() => {})
      overlays.close('question')
    })
  }
}
