import { vi } from 'vitest'
import { globalNavigator, type Page } from '@/core/navigator'

/** Lets pages open without a screen or their code; returns the stack, with `first` at its bottom. */
export function stubPages(first = 'pages/test') {
  const stack = globalNavigator.pages as Page[]
  const pageOf = (path: string, data?: unknown) => ({ path, data }) as Page
  stack.splice(0, stack.length, pageOf(first))
  vi.spyOn(globalNavigator, 'pushPage').mockImplementation(async (path, { data, from } = {}) => {
    if (from && from !== stack.at(-1)) return null
    const page = pageOf(path, data)
    stack.push(page)
    return page
  })
  vi.spyOn(globalNavigator, 'insertBelow').mockImplementation(async (upper, path, { data } = {}) => {
    const page = pageOf(path, data)
    stack.splice(stack.indexOf(upper), 0, page)
    return page
  })
  return stack
}
