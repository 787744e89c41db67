import { useIntervalFn } from '@vueuse/core'
import { computed, type MaybeRefOrGetter, reactive, ref, toValue, watch } from 'vue'
import { twoDigits } from '@/common-components/filters'

interface TimerOptions {
  /** The length in seconds. Every change starts the countdown anew. */
  secLen: MaybeRefOrGetter<number | '' | undefined>
  autoPlay?: MaybeRefOrGetter<boolean | undefined>
  onTimeOver?: () => void
}

const SECOND = 1000

export function timeFormat(milliseconds: number) {
  const seconds = Math.max(0, Math.floor(milliseconds / SECOND))
  return [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, seconds % 60].map(twoDigits).join(':')
}

/** Counts the time left for a test down in whole seconds; a part of a second is lost at every pause. */
export function createTestTimer({ secLen, autoPlay, onTimeOver }: TimerOptions) {
  const status = ref<'init' | 'play' | 'pause' | 'over'>('init')
  const countDown = ref(0)
  const tick = useIntervalFn(
    () => {
      countDown.value -= SECOND
      if (countDown.value <= 0) over()
    },
    SECOND,
    { immediate: false },
  )

  function init() {
    status.value = 'init'
    tick.pause()
    countDown.value = Number(toValue(secLen) ?? 0) * SECOND
    if (toValue(autoPlay)) play()
  }

  function play() {
    status.value = 'play'
    tick.resume()
  }

  function pause() {
    status.value = 'pause'
    tick.pause()
  }

  function over() {
    status.value = 'over'
    tick.pause()
    countDown.value = Math.max(0, countDown.value)
    onTimeOver?.()
  }

  watch(() => toValue(secLen), init, { immediate: true, flush: 'sync' })

  return reactive({
    status,
    countDown,
    countDownText: computed(() => timeFormat(countDown.value)),
    init,
    reset: init,
    start() {
      init()
      play()
    },
    play,
    pause,
    over,
  })
}

export type TestTimer = ReturnType<typeof createTestTimer>
