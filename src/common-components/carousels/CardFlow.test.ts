import { expect, test, vi } from 'vitest'
import { createApp, h, nextTick, ref } from 'vue'
import CardFlow from './CardFlow.vue'

const CARD = 260

/** Five cards inside the fourth of some groups, and all that they report. */
function showCards(mode?: 'swipeSnap' | 'swipe') {
  vi.spyOn(HTMLElement.prototype, 'clientWidth', 'get').mockReturnValue(375)
  document.head.innerHTML = `<style>.swiper-slide { box-sizing: border-box; width: ${CARD}px }</style>`
  const current = ref(1)
  const reports: string[] = []
  const box = document.body.appendChild(document.createElement('div'))
  const app = createApp(() =>
    h(CardFlow, {
      count: 5,
      mode,
      articleCarousel: { activeIndex: 3, goTo: index => reports.push(`group ${index}`) },
      current: current.value,
      'onUpdate:current': (index?: number) => {
        current.value = index ?? 0
      },
      onNext: () => reports.push('next'),
      onLeave: () => reports.push('leave'),
    }),
  )
  app.mount(box)
  return {
    current,
    async tap(index: number) {
      await nextTick()
      box.querySelectorAll<HTMLElement>('.swiper-slide')[index].click()
      return current.value
    },
    async drag(distance: number) {
      const touch = (type: string, pageX: number) =>
        box.firstElementChild?.dispatchEvent(
          Object.assign(new PointerEvent(type, { bubbles: true, pointerId: 1 }), { pageX, pageY: 0 }),
        )
      touch('pointerdown', 200)
      touch('pointermove', 200 + distance)
      touch('pointerup', 200 + distance)
      await nextTick()
      return [current.value, ...reports.splice(0)]
    },
  }
}

test('the nearest card comes to the middle, and the ends hand the swipe on', async () => {
  const { current, drag } = showCards('swipeSnap')
  expect(await drag(-CARD / 2)).toEqual([2])
  expect(await drag(-100)).toEqual([2])
  expect(await drag(-2000)).toEqual([4])
  expect(await drag(0)).toEqual([4])
  expect(await drag(-50)).toEqual([4, 'next'])
  current.value = 0
  await nextTick()
  expect(await drag(50)).toEqual([0, 'leave', 'group 1'])
})

test('a neighbour comes at a tap', async () => {
  expect(await showCards('swipeSnap').tap(2)).toBe(2)
})

test.each([undefined, 'swipe' as const])('in mode %s a finger never changes the current card', async mode => {
  const { drag, tap } = showCards(mode)
  expect([await tap(2), await drag(-CARD)]).toEqual([1, [1]])
})
