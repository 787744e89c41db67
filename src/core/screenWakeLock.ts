import { useDocumentVisibility, useIdle } from '@vueuse/core'
import { watch } from 'vue'

/** Milliseconds that a pupil may listen, speak or write on paper without touching the screen. */
const UNTOUCHED = 600_000

/**
 * A phone locks itself half a minute after the last touch: that would end a sound and a recording. Not so while the
 * component stands that calls this. Old web views can't do it, and lock as ever.
 */
export function useScreenWakeLock() {
  const { idle } = useIdle(UNTOUCHED)
  const visibility = useDocumentVisibility()
  watch(
    () => !idle.value && visibility.value === 'visible',
    (isWanted, _, onCleanup) => {
      if (!isWanted) return
      const lock = navigator.wakeLock?.request('screen')
      // A phone that saves its battery refuses.
      lock?.catch(() => {})
      onCleanup(() => lock?.then(held => held.release()).catch(() => {}))
    },
    { immediate: true },
  )
}
