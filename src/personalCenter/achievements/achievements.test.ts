import { expect, test } from 'vitest'
import type { AchievementRow } from '@/common-components/userInformationService'
import { usePlatform } from '@/testing/platform'
import { runPage } from '@/testing/runPage'
import { withProgress } from './progress'
import { zoneAchievementController } from './zoneAchievementController'

const platform = usePlatform()

test.each([
  [2, 3, 1, 66.6, 100],
  [1, 3, 1, 33.3, 60],
  [3, 10, 1, 30, 30],
  [6, 10, 1, 60, 60],
  [1, 200, 1, 1, 30],
  [1, 200, 0, 0, 30],
  [0, 0, 0, 0, 30],
  [10, 10, 2, 100, 100],
])('%s of %i with status %s is %f%%', (completedCount, totalCount, status, percent, percentImage) => {
  const row = { completedCount, totalCount, status } as AchievementRow
  expect(withProgress(row)).toMatchObject({ percent, percentImage })
})

test('each tab keeps its own list', async () => {
  platform.signIn()
  const { events, leave } = runPage(zoneAchievementController)
  const [all, missing] = events.tabs.map(({ list }) => list)
  await Promise.all([all.nextPage(), missing.nextPage()])
  while (!all.finished) await all.nextPage()
  expect([missing.rows.length, missing.finished]).toEqual([15, false])
  await missing.nextPage()

  expect(missing.rows).toEqual(all.rows.filter(({ completed }) => !completed))
  leave()
})
