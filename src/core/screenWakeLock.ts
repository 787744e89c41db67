import { useDocumentVisibility, useIdle } from '@vueuse/core'
import { watch } from 'vue'

/** Milliseconds that a pupil may listen, speak or write on paper without touching the screen. */
const UNTOUCHED = 600_000

/**
 * Keeps the screen on while the component is mounted: a phone that locks itself would end a sound or a recording. Old
 * web views can't do it.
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
