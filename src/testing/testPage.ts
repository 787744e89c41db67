import { expect, vi } from 'vitest'
import { nextTick, type VNode } from 'vue'
import type { LaunchItem } from '@/common-components/homework/launchItem'
import { storeToken } from '@/core/session'
import type { usePlatform } from './platform'
import { runPage } from './runPage'

/** Opens the page of a test as a pupil sees it. */
export async function openTestPage(
  { state }: ReturnType<typeof usePlatform>,
  item: LaunchItem,
  draw: () => VNode,
) {
  storeToken({ ...state.sessions.open(state.pupils[0]), refresh_token: '' })
  // Without a width there is nothing to slide.
  vi.spyOn(HTMLElement.prototype, 'clientWidth', 'get').mockReturnValue(390)
  const run = runPage(() => {}, item, undefined, draw)
  run.show()
  const shown = (selector: string) => run.screen.querySelector(selector)?.textContent?.trim()
  await vi.waitFor(() => expect(shown('.player-task')).toBeTruthy())
  return {
    ...run,
    shown,
    head: () => [shown('.player-task'), shown('.player-numbers')],
    /** Waits until the group with these numbers stands on the screen. */
    reaches: (numbers: string) =>
      vi.waitFor(() => {
        // The test browser has no transitions, so no slide change ends by itself.
        run.screen.querySelector('.player-pages > .swiper-wrapper')?.dispatchEvent(new Event('transitionend'))
        expect(shown('.player-numbers')).toBe(numbers)
      }),
    async tap(selector: string, text = '') {
      const button = () =>
        [...run.screen.querySelectorAll<HTMLElement>(selector)].find(each => each.textContent?.includes(text))
      await vi.waitFor(() => expect(button()).toBeDefined())
      button()?.click()
      await nextTick()
    },
  }
}
