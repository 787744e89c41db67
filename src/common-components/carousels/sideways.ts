import { useEventListener } from '@vueuse/core'

/** The finger's first steps don't tell yet where it wants to go. */
const SLOP = 5

/** Whether something that was touched can still follow a finger on its way across. */
function canFollow(touched: Element, box: Element, across: number) {
  for (let element: Element | null = touched; element && element !== box; element = element.parentElement) {
    const { scrollLeft, scrollWidth, clientWidth } = element
    const way = across > 0 ? scrollLeft : scrollWidth - clientWidth - scrollLeft
    if (way >= 1 && ['auto', 'scroll'].includes(getComputedStyle(element).overflowX)) return true
  }
  return false
}

/**
 * A finger on a wide table or a long formula pushes this and nothing around it: no carousel hears of it, and
 * the keyboard stays open. At the end of its way the table keeps the finger; only the next touch goes further.
 */
export function useSidewaysScroll(box: () => HTMLElement | null) {
  let start = { x: 0, y: 0 }
  let isFollowed: boolean | undefined

  function begin({ touches: [{ clientX: x, clientY: y }] }: TouchEvent) {
    start = { x, y }
    isFollowed = undefined
  }

  function move(event: TouchEvent) {
    const [{ clientX, clientY }] = event.touches
    const across = clientX - start.x
    const element = box()
    if (element?.contains(event.target as Node) && Math.hypot(across, clientY - start.y) >= SLOP) {
      isFollowed ??= canFollow(event.target as Element, element, across)
    }
    if (isFollowed) event.stopPropagation()
  }

  // Before the carousels, which listen on the document.
  const options = { capture: true, passive: true }
  useEventListener(window, 'touchstart', begin, options)
  useEventListener(window, 'touchmove', move, options)
}
