import { computed, type InjectionKey, inject, onScopeDispose } from 'vue'
import { takeBackButton } from './backStack'
import { type Broadcasts, listen } from './broadcast'
import { type Animation, globalNavigator, type Page } from './navigator'
import { isInterrupted } from './notices'

export const pageKey: InjectionKey<Page> = Symbol('page')

/** The element with this id is the page's name: screen readers say it when the page opens. */
export const usePageName = () => `page${inject(pageKey, undefined)?.id}`

/**
 * What a screen knows of itself, and its lifetime: all that is started through it ends with the component
 * that asked for it.
 */
export function usePage<Data = undefined>() {
  const page = inject(pageKey) as Page<Data>
  const running = new Set<() => void>()
  let alive = true

  onScopeDispose(() => {
    alive = false
    for (const end of running) end()
  })

  /** Returns the function that ends it early. */
  function untilGone(end: () => void) {
    if (!alive) end()
    else running.add(end)
    return () => {
      if (running.delete(end)) end()
    }
  }

  return {
    data: page.data,
    page,
    get isOpen() {
      return alive
    },
    isTop: computed(() => globalNavigator.topPage === page),
    /** Nothing covers it: no other page, no alert and no update dialog. */
    isInFront: computed(() => globalNavigator.topPage === page && !isInterrupted.value),
    untilGone,

    close: (animation?: Animation) => globalNavigator.close(page, animation),

    replaceBy: (path: string, options: { data?: unknown; animation?: Animation } = {}) =>
      globalNavigator.replace(page, path, options),

    after(milliseconds: number, action: () => void) {
      const timer = setTimeout(() => {
        running.delete(end)
        action()
      }, milliseconds)
      const end = () => clearTimeout(timer)
      return untilGone(end)
    },

    every(milliseconds: number, action: () => void) {
      const timer = setInterval(action, milliseconds)
      return untilGone(() => clearInterval(timer))
    },

    on: <N extends keyof Broadcasts>(name: N, listener: (data: Broadcasts[N]) => void) =>
      untilGone(listen(name, listener)),

    onBackButton: (press: () => void) => untilGone(takeBackButton(press, page)),

    /**
     * Drops stale answers: the promise settles only while the page is open and nothing newer was passed to the
     * same function.
     */
    latest() {
      let newest = 0
      return <T>(answer: Promise<T>) => {
        const mine = ++newest
        const current = () => alive && mine === newest
        return new Promise<T>((resolve, reject) => {
          answer.then(
            value => current() && resolve(value),
            failure => current() && reject(failure),
          )
        })
      }
    },
  }
}

/** For functions that start something lasting, so that it ends with the page. */
export type PageLife = ReturnType<typeof usePage<unknown>>
