import { onTestFinished, vi } from 'vitest'
import { guide } from '@/common-components/guides/guides'
import { globalNavigator, type Page } from '@/core/navigator'

/** A page on the screen with controls that first-use guides can speak of. */
export function standControls(...names: string[]) {
  const stack = globalNavigator.pages as Page[]
  const size = { width: 60, left: 20 } as DOMRect
  vi.spyOn(Element.prototype, 'getBoundingClientRect').mockReturnValue(size)
  stack.push({ path: 'pages/test', inPlace: true } as Page)
  document.body.innerHTML = names.map(name => `<button data-guide="${name}"></button>`).join('')
  onTestFinished(() => {
    stack.splice(0)
    document.body.innerHTML = ''
  })
}

/** The guides that a pupil taps through. */
export async function tapThrough() {
  const flags: string[] = []
  await vi.advanceTimersByTimeAsync(2100)
  while (guide.value) {
    flags.push(guide.value.flag)
    guide.value.leave(true)
    await vi.advanceTimersByTimeAsync(0)
  }
  return flags.join(' ')
}
