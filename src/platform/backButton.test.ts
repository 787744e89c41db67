import { afterEach, expect, it, vi } from 'vitest'
import { onDeviceBack } from './backButton'

/** A browser's list of entries, as far as the back button needs it. */
function browserHistory() {
  const entries: unknown[] = ['another site', null]
  let at = 1
  vi.spyOn(history, 'state', 'get').mockImplementation(() => entries[at])
  vi.spyOn(history, 'replaceState').mockImplementation(state => void entries.splice(at, 1, state))
  vi.spyOn(history, 'pushState').mockImplementation(state => void entries.splice(++at, Infinity, state))
  const go = (steps = 0) => {
    at += steps
    if (at > 0) dispatchEvent(new PopStateEvent('popstate', { state: entries[at] }))
  }
  vi.spyOn(history, 'go').mockImplementation(go)
  return { back: () => go(-1), hasLeft: () => at <= 0 }
}

let end = () => {}
afterEach(() => end())

it('takes every press of the back button until nothing is left to go back to', () => {
  const browser = browserHistory()
  let pages = 12
  end = onDeviceBack(() => pages-- > 0)
  dispatchEvent(new Event('pointerup'))
  for (let press = 1; press <= 12; press++) browser.back()
  expect([pages, browser.hasLeft()]).toEqual([0, false])
  browser.back()
  expect(browser.hasLeft()).toBe(true)
})

it('leaves other moves through the history alone', () => {
  const browser = browserHistory()
  const press = vi.fn(() => true)
  end = onDeviceBack(press)
  dispatchEvent(new Event('pointerup'))
  browser.back()
  history.go(1)
  history.pushState(null, '')
  dispatchEvent(new PopStateEvent('popstate'))
  expect(press).toHaveBeenCalledOnce()
})
