import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type App, createApp, h, nextTick } from 'vue'
import SwipeRow from './SwipeRow.vue'

let app: App
let box: HTMLElement
let taps: string[]

beforeEach(() => {
  taps = []
  box = document.createElement('div')
  app = createApp(() =>
    [0, 1].map(index =>
      h(SwipeRow, { onDelete: () => taps.push(`delete ${index}`) }, () =>
        h('p', { onClick: () => taps.push(`open ${index}`) }),
      ),
    ),
  )
  app.mount(box)
  vi.spyOn(HTMLElement.prototype, 'offsetWidth', 'get').mockReturnValue(62)
})
afterEach(() => app.unmount())

const row = (index: number) => box.querySelectorAll<HTMLElement>('.swipe-row')[index]
const openRows = () => [0, 1].filter(index => row(index).classList.contains('open'))

/** Returns the position of the row just before the finger was lifted. */
async function touch(index: number, ...points: [number, number][]) {
  const content = row(index).querySelector('p') as HTMLElement
  const send = (type: string, clientX = 0, clientY = 0) =>
    content.dispatchEvent(new PointerEvent(type, { clientX, clientY, isPrimary: true, bubbles: true }))
  send('pointerdown')
  for (const point of points) send('pointermove', ...point)
  await nextTick()
  const { transform } = row(index).style
  send('pointerup')
  if (!points.length) content.click()
  await nextTick()
  return transform
}

test.each<[string, [number, number][], string, boolean]>([
  ['half the button', [[-31, 0]], 'translateX(-31px)', true],
  ['less than half', [[-30, 0]], 'translateX(-30px)', false],
  ['far beyond the button', [[-200, 20]], 'translateX(-62px)', true],
  ['to the right', [[50, 0]], '', false],
  [
    'a scroll that turns aside',
    [
      [-10, 20],
      [-100, 20],
    ],
    '',
    false,
  ],
])('%s', async (_, points, held, opens) => {
  expect(await touch(0, ...points)).toBe(held)
  expect(openRows()).toEqual(opens ? [0] : [])
})

test('while a row is open, a touch on any row only closes it', async () => {
  await touch(0, [-62, 0])
  await touch(1)
  expect([openRows(), taps]).toEqual([[], []])
  await touch(0, [-62, 0])
  await touch(1, [-62, 0])
  expect([openRows(), taps]).toEqual([[], []])
  await touch(1)
  expect(taps).toEqual(['open 1'])
})

test('the button deletes and closes, and an open row that goes leaves the next list ready', async () => {
  await touch(1, [-62, 0])
  row(1).querySelector('button')?.click()
  await nextTick()
  expect([openRows(), taps]).toEqual([[], ['delete 1']])

  await touch(1, [-62, 0])
  app.unmount()
  app = createApp(() => h(SwipeRow, () => h('p', { onClick: () => taps.push('next list') })))
  app.mount(box)
  await touch(0)
  expect(taps).toEqual(['delete 1', 'next list'])
})
