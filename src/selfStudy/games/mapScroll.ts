import { nextTick, ref, type TemplateRef, watch } from 'vue'

/** How far the level to play stands above the foot of the map: its name is above the buttons there. */
const ABOVE_FOOT = 290
const NEAR_TOP = 100

/** Brings the newest open level into sight, each time that another one opens; tells whether the top of the map is. */
export function useMapScroll(map: TemplateRef<HTMLElement>, newestOpen: () => number | undefined) {
  const isTop = ref(false)

  function look() {
    isTop.value = (map.value?.scrollTop ?? 0) < NEAR_TOP
  }

  watch(newestOpen, async () => {
    await nextTick()
    const level = map.value?.querySelector<HTMLElement>('[data-open]')
    if (map.value && level) map.value.scrollTop = level.offsetTop + ABOVE_FOOT - map.value.clientHeight
    look()
  })

  return { isTop, look }
}
