import { isCalm } from '@/core/util'

export const SLIDE = 260

/** Animates a whole page; afterwards its style sheet places it. */
export async function slide(element: Element, from: string, to: string) {
  if (!element.animate || isCalm()) return
  const timing = { duration: SLIDE, easing: 'cubic-bezier(0.22, 0.8, 0.3, 1)', fill: 'forwards' as const }
  const movement = element.animate([{ transform: from }, { transform: to }], timing)
  await movement.finished.catch(() => {})
  ;(element as HTMLElement).style.transform = ''
  if (to === 'translateX(0)') movement.cancel()
}
