import { computed, nextTick, ref, type TemplateRef, watch } from 'vue'
import type { GameLevel } from '../selfStudyService'

/** How high a level is on the map. */
const LEVEL = 196
const NEAR_TOP = 100
/** As many as the tallest screen shows, and some on both sides. */
const DRAWN = 16
const ABOVE = 4

/**
 * Draws only the levels around those in sight, however many there are. Brings the newest open one to the foot of
 * the map, each time that another one opens; tells whether the top of the map is in sight.
 */
export function useMapScroll(map: TemplateRef<HTMLElement>, levels: () => GameLevel[] | undefined) {
  const scrollTop = ref(0)
  // Two at a time: they stand to the right and to the left by turns.
  const first = computed(() => Math.max(0, 2 * Math.floor(scrollTop.value / LEVEL / 2) - ABOVE))
  const newestOpen = computed(() => levels()?.findIndex(({ isUnLocked }) => isUnLocked) ?? -1)

  function look() {
    scrollTop.value = map.value?.scrollTop ?? 0
  }

  watch(newestOpen, async index => {
    await nextTick()
    const list = map.value?.querySelector('ol')
    if (map.value && list && index >= 0) {
      map.value.scrollTop = list.offsetTop + (index + 1) * LEVEL - map.value.clientHeight
    }
    look()
  })

  return {
    look,
    isTop: computed(() => scrollTop.value < NEAR_TOP),
    first,
    drawn: computed(() => levels()?.slice(first.value, first.value + DRAWN)),
    room: computed(() => ({
      '--level': `${LEVEL}px`,
      height: `${(levels()?.length ?? 0) * LEVEL}px`,
      paddingTop: `${first.value * LEVEL}px`,
    })),
  }
}
