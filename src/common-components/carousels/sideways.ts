import { useEventListener } from '@vueuse/core'

/** Pixels until the direction of a swipe is clear. */
const SLOP = 5

/** Whether an element under the finger can still scroll in this direction. */
function canFollow(touched: Element, box: Element, across: number) {
  for (let element: Element | null = touched; element && element !== box; element = element.parentElement) {
    const { scrollLeft, scrollWidth, clientWidth } = element
    const way = across > 0 ? scrollLeft : scrollWidth - clientWidth - scrollLeft
    if (way >= 1 && ['auto', 'scroll'].includes(getComputedStyle(element).overflowX)) return true
  }
  return false
}

/**
 * Lets wide tables and long formulas scroll sideways inside a carousel: its slides stay, and so does the keyboard. Only
 * a new touch at the end of the table moves the carousel.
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

  // On the window: that comes before the carousels, which listen on the document.
  const options = { capture: true, passive: true }
  useEventListener(window, 'touchstart', begin, options)
  useEventListener(window, 'touchmove', move, options)
}
