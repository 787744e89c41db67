import { onBeforeUnmount, onMounted, type TemplateRef } from 'vue'
import { ignoresTaps } from './doubleTap'

const dialogs: Element[] = []

document.addEventListener('focusin', ({ target }) => {
  // One that another screen covers keeps out of it.
  const dialog = dialogs.findLast(open => !open.closest('[inert]')) as HTMLElement | undefined
  if (dialog && !dialog.contains(target as Node)) dialog.focus()
})

/** Keyboards and screen readers stay in an open dialog, and are back where they were when it has gone. */
export function keepFocus(element: TemplateRef<HTMLElement>) {
  const before = document.activeElement as HTMLElement | null
  let leave = () => {}

  onMounted(() => {
    const dialog = element.value as HTMLElement
    dialogs.push(dialog)
    dialog.focus()
    ignoresTaps.value = true
    leave = () => {
      dialogs.splice(dialogs.indexOf(dialog), 1)
      before?.focus({ preventScroll: true })
    }
  })
  onBeforeUnmount(() => {
    leave()
    ignoresTaps.value = true
  })
}
