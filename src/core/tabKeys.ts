/** Vant's tabs only listen to clicks. With the keyboard Enter and space choose one, the arrows its neighbours. */
document.addEventListener('keydown', event => {
  const tab = (event.target as Element).closest('[role="tab"]')
  // With Alt the arrows belong to the browser.
  if (!tab || event.altKey) return
  const chosen = {
    Enter: tab,
    ' ': tab,
    ArrowLeft: tab.previousElementSibling,
    ArrowRight: tab.nextElementSibling,
  }[event.key] as HTMLElement | null | undefined
  if (!chosen?.matches('[role="tab"]')) return
  event.preventDefault()
  chosen.focus()
  chosen.click()
})
