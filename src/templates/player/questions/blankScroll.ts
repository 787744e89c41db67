import { startScroll } from '@/core/util'

/** The line above a blank can be read with it. */
const BLANK_TOP = 50

export function scrollToBlank(area: HTMLElement, blank: Element) {
  const distance = blank.getBoundingClientRect().top - area.getBoundingClientRect().top
  startScroll(area, area.scrollTop + distance - BLANK_TOP)
}
