import { computed, nextTick, ref, type TemplateRef, watch } from 'vue'
import type { GameLevel } from '../selfStudyService'

/** Height of a level on the map, in pixels. */
const LEVEL = 196
const NEAR_TOP = 100
/** How many levels are drawn: as many as the tallest screen shows, and some above and below. */
const DRAWN = 16
const ABOVE = 4

/**
 * Draws only the levels around the visible ones, however many there are. Scrolls to the newest open level each time
 * that another one opens.
 */
export function useMapScroll(map: TemplateRef<HTMLElement>, levels: () => GameLevel[] | undefined) {
  const scrollTop = ref(0)
  // Changes by two, since the levels alternate between right and left.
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
