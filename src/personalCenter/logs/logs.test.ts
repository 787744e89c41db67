import { expect, test } from 'vitest'
import { usePlatform } from '@/testing/platform'
import { runPage } from '@/testing/runPage'
import { zoneCoinsController } from './zoneCoinsController'
import { zoneExpController } from './zoneExpController'

const platform = usePlatform()

test('a page that failed is asked for again, and the log tells of every coin', async () => {
  const pupil = platform.signIn()
  const totalCoins = platform.state.points.total(pupil, 'coins')
  const { events, leave } = runPage(zoneCoinsController, { totalCoins })
  platform.fail('/tolvaneCoinsLog', 500)
  await events.list.nextPage()
  expect(events.list).toMatchObject({ failed: true, finished: false, rows: [] })
  await events.list.nextPage()
  platform.fail('/tolvaneCoinsLog', 0)
  while (!events.list.finished) await events.list.nextPage()

  expect(platform.sent('/tolvaneCoinsLog').map(({ query }) => query.pageNo)).toEqual([
    '1',
    '1',
    '2',
    '2',
    '3',
  ])
  const coins = events.list.rows.map(({ points }) => Number(points))
  expect(coins.reduce((sum, each) => sum + each)).toBe(events.totalCoins)
  expect(coins).toEqual(expect.arrayContaining([-2, 3]))
  leave()
})

test.each([
  [5, 1280, 1500, [5, 6, 1280, 220]],
  [9, 4800, '--', [9, 10, 4800, ' -- ']],
  ['--', '--', '--', [' -- ', ' -- ', ' -- ', ' -- ']],
])(
  'level %s with %s points, the next one at %s',
  (experienceLevel, experienceValue, nextExperienceValue, shown) => {
    platform.signIn()
    const { events, leave } = runPage(zoneExpController, {
      experienceLevel,
      experienceValue,
      nextExperienceValue,
    })
    const { currentLevel, nextLevel, totalExperienceValue, chaseValue } = events.myPersonData
    expect([currentLevel, nextLevel, totalExperienceValue, chaseValue]).toEqual(shown)
    leave()
  },
)
