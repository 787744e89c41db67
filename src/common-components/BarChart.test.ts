import { expect, test } from 'vitest'
import { createApp } from 'vue'
import BarChart from './BarChart.vue'

function draw(mine: (number | undefined)[], average: number[]) {
  const box = document.createElement('div')
  const series = [
    { name: '我的', values: mine, colour: 'mine' },
    { name: '平均', values: average, colour: 'everyone' },
  ]
  createApp(BarChart, { categories: ['听力', '阅读'], series, unit: '%' }).mount(box)
  const textsOf = (selector: string) =>
    [...box.querySelectorAll(selector)].map(each => each.textContent?.trim())
  return {
    lines: textsOf('.line'),
    figures: textsOf('b'),
    name: box.firstElementChild?.getAttribute('aria-label'),
  }
}

test('a figure that did not come leaves its column out', () => {
  const { figures, name } = draw([80, 66.7], [75])
  expect(figures).toEqual(['80%', '75%', '67%'])
  expect(name).toBe('听力：我的80%、平均75%，阅读：我的67%')
})

test.each([
  [0, 0, ['0%', '1%']],
  [undefined, 6, ['0%', '2%', '4%', '6%']],
  [3, 1, ['0%', '1%', '2%', '3%']],
  [14, 6, ['0%', '5%', '10%', '15%']],
  [100, 62, ['0%', '20%', '40%', '60%', '80%', '100%']],
])('for %s and %i the lines stand at whole, round numbers', (mine, average, lines) => {
  expect(draw([mine, 0], [average, 0]).lines).toEqual(lines)
})
