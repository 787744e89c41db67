import { onBeforeUnmount, onMounted, type TemplateRef } from 'vue'
import { ignoresTaps } from './doubleTap'

const dialogs: Element[] = []

document.addEventListener('focusin', ({ target }) => {
  // One that another screen covers keeps out of it.
  const dialog = dialogs.findLast(open => !open.closest('[inert]')) as HTMLElement | undefined
  if (dialog && !dialog.contains(target as Node)) dialog.focus()
})

/** The pupil is at nothing in particular: what has just come in has the focus itself. */
export const isAtPage = (element: Element | null) => !element || element.matches('body, .page, .swiper-slide')

/** Remembers where the focus is. The returned function takes it there again, as long as that still stands. */
export function rememberFocus() {
  const before = document.activeElement as HTMLElement | null
  return () => {
    before?.focus({ preventScroll: true })
    return document.activeElement === before
  }
}

/** Keyboards and screen readers stay in an open dialog, and are back where they were when it has gone. */
export function keepFocus(element: TemplateRef<HTMLElement>) {
  const goBack = rememberFocus()
  let leave = () => {}

  onMounted(() => {
    const dialog = element.value as HTMLElement
    dialogs.push(dialog)
    dialog.focus()
    ignoresTaps.value = true
    leave = () => {
      dialogs.splice(dialogs.indexOf(dialog), 1)
      goBack()
    }
  })
  onBeforeUnmount(() => {
    leave()
    ignoresTaps.value = true
  })
}
