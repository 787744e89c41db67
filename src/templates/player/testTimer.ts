import { computed, type MaybeRefOrGetter, reactive, ref, toValue, watch } from 'vue'
import { twoDigits } from '@/core/util'

interface TimerOptions {
  /** The length in seconds. Every change starts the countdown anew. */
  secLen: MaybeRefOrGetter<number | '' | undefined>
  autoPlay?: MaybeRefOrGetter<boolean | undefined>
  onTimeOver?: () => void
  /** The page's own: the countdown ends with it, whoever still calls `play`. */
  every: (milliseconds: number, tick: () => void) => () => void
}

const SECOND = 1000

export function timeFormat(milliseconds: number) {
  const seconds = Math.max(0, Math.floor(milliseconds / SECOND))
  return [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, seconds % 60].map(twoDigits).join(':')
}

/** Counts the time left for a test down in whole seconds; a part of a second is lost at every pause. */
export function createTestTimer({ secLen, autoPlay, onTimeOver, every }: TimerOptions) {
  const status = ref<'init' | 'play' | 'pause' | 'over'>('init')
  const countDown = ref(0)
  let stopTicking = () => {}

  function tick() {
    countDown.value -= SECOND
    if (countDown.value <= 0) over()
  }

  function init() {
    status.value = 'init'
    stopTicking()
    countDown.value = Number(toValue(secLen) ?? 0) * SECOND
    if (toValue(autoPlay)) play()
  }

  function play() {
    status.value = 'play'
    stopTicking()
    stopTicking = every(SECOND, tick)
  }

  function pause() {
    status.value = 'pause'
    stopTicking()
  }

  function over() {
    status.value = 'over'
    stopTicking()
    countDown.value = Math.max(0, countDown.value)
    onTimeOver?.()
  }

  watch(() => toValue(secLen), init, { immediate: true, flush: 'sync' })

  return reactive({
    status,
    countDown,
    countDownText: computed(() => timeFormat(countDown.value)),
    play,
    pause,
    over,
  })
}

export type TestTimer = ReturnType<typeof createTestTimer>
