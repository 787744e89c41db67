import { expect, test, vi } from 'vitest'
import { createApp, h, nextTick, ref } from 'vue'
import LevelCarousel from './LevelCarousel.vue'

const CARD = 260

/** Five cards, of which the second is in the middle. */
function showCards() {
  vi.spyOn(HTMLElement.prototype, 'clientWidth', 'get').mockReturnValue(375)
  document.head.innerHTML = `<style>.swiper-slide { box-sizing: border-box; width: ${CARD}px }</style>`
  const current = ref(1)
  const box = document.body.appendChild(document.createElement('div'))
  const app = createApp(() =>
    h(LevelCarousel, {
      count: 5,
      current: current.value,
      'onUpdate:current': (index: number) => {
        current.value = index
      },
    }),
  )
  app.mount(box)
  return {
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
      // The first steps only tell that the finger moves.
      touch('pointermove', 200 + 10 * Math.sign(distance))
      touch('pointermove', 200 + distance)
      touch('pointerup', 200 + distance)
      await nextTick()
      return current.value
    },
  }
}

test('a short flick turns the cards, up to the last one', async () => {
  const { drag } = showCards()
  const seen: number[] = []
  for (const distance of [-40, -40, 40, -2000, -40]) seen.push(await drag(distance))
  expect(seen).toEqual([2, 3, 2, 4, 4])
})

test('a neighbour comes at a tap', async () => {
  expect(await showCards().tap(2)).toBe(2)
})
