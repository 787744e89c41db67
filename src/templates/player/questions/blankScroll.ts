import { startScroll } from '@/core/util'

/** Pixels above a blank, so that the line before it can be read, too. */
const BLANK_TOP = 50

/** Pixels at the right edge of a table that fade as long as there is more to see. */
const FADE = 24

/** A wide table may hide a blank beside the screen, too, or behind its first column, which stays. */
function scrollTable(blank: Element) {
  const table = blank.closest('.table-frame')
  if (!table) return
  const [inner, outer] = [blank, table].map(element => element.getBoundingClientRect())
  if (inner.left >= outer.left + outer.width / 3 && inner.right <= outer.right - FADE) return
  const fromMiddle = (inner.left + inner.right - outer.left - outer.right) / 2
  table.scrollBy({ left: fromMiddle, behavior: 'smooth' })
}

export function scrollToBlank(area: HTMLElement, blank: Element) {
  const distance = blank.getBoundingClientRect().top - area.getBoundingClientRect().top
  startScroll(area, area.scrollTop + distance - BLANK_TOP)
  scrollTable(blank)
}

/** The same for a blank in whatever scrolls around it. */
export function showBlank(blank: HTMLElement) {
  let area = blank.parentElement
  while (area && getComputedStyle(area).overflowY !== 'auto') area = area.parentElement
  if (area) scrollToBlank(area, blank)
}
