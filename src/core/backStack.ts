import { globalNavigator, type Page } from './navigator'

interface Handler {
  page: Page | undefined
  press: () => void
}

const handlers: Handler[] = []

/**
 * Takes over the back button until the returned function is called. Only the newest handler is called. Those without a
 * page belong to what covers all pages, such as an alert, and come first; those of covered pages are skipped.
 */
export function takeBackButton(press: () => void, page?: Page) {
  const handler = { press, page }
  handlers.push(handler)
  return () => {
    const index = handlers.indexOf(handler)
    if (index >= 0) handlers.splice(index, 1)
  }
}

export function backButtonHandler() {
  const top = globalNavigator.topPage
  return handlers.findLast(({ page }) => !page) ?? handlers.findLast(({ page }) => page === top)
}

/** Returns false when no page is left to go back to. */
export function pressBack() {
  const handler = backButtonHandler()
  if (handler) handler.press()
  else if (globalNavigator.pages.length > 1) globalNavigator.popPage()
  else return false
  return true
}
