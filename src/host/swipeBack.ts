import { useEventListener } from '@vueuse/core'
import { backButtonHandler, pressBack } from '@/core/backStack'
import { globalNavigator } from '@/core/navigator'
import { slide } from './slide'

const EDGE = 24

/**
 * A swipe from the left edge goes back. The page follows the finger, unless it has a handler for the back button,
 * which may ask a question first.
 */
export function useSwipeBack(navigator: () => HTMLElement | undefined) {
  let start: { x: number; y: number } | null = null
  let moved = 0
  let element: HTMLElement | null = null

  const topElement = () => navigator()?.querySelector<HTMLElement>('.page:not([inert])') ?? null

  function begin(event: TouchEvent) {
    const { clientX: x, clientY: y } = event.touches[0]
    const page = globalNavigator.topPage
    start =
      event.touches.length === 1 && x < EDGE && page && globalNavigator.pages.length > 1 ? { x, y } : null
    moved = 0
  }

  function move(event: TouchEvent) {
    if (!start) return
    const { clientX, clientY } = event.touches[0]
    const x = clientX - start.x
    if (!moved && Math.abs(clientY - start.y) >= x) {
      start = null
      return
    }
    event.preventDefault()
    event.stopPropagation()
    moved = Math.max(1, x)
    if (backButtonHandler()) return
    element ??= topElement()
    const page = globalNavigator.topPage
    if (page) page.inPlace = false
    if (element) element.style.transform = `translateX(${moved}px)`
  }

  async function end({ type }: TouchEvent) {
    const page = globalNavigator.topPage
    const follower = element
    // A call, or a gesture of the system, cancels the touch.
    const far = type === 'touchend' && start && moved > window.innerWidth / 3
    start = null
    element = null
    if (far) pressBack()
    if (!follower || globalNavigator.topPage !== page) return
    await slide(follower, follower.style.transform, 'translateX(0)')
    if (page) page.inPlace = true
  }

  const options = { capture: true, passive: false }
  useEventListener(navigator, 'touchstart', begin, options)
  useEventListener(navigator, 'touchmove', move, options)
  useEventListener(navigator, ['touchend', 'touchcancel'], end, options)
}
