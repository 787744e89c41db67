import { expect, test, vi } from 'vitest'
import { globalNavigator } from '@/core/navigator'
import { stubPages } from '@/testing/pages'
import { usePlatform } from '@/testing/platform'
import { runPage } from '@/testing/runPage'
import { subjectPreviewController } from './subjectPreviewController'
import type { Preview } from './subjectPreviewService'

const platform = usePlatform()

function open() {
  platform.signIn()
  stubPages()
  return runPage(subjectPreviewController)
}

test('a subject counts once it is confirmed', async () => {
  const { events, leave } = open()
  const { list } = events
  const subjects = () => [...new Set(list.rows.map(({ subjectId }) => subjectId))]
  await list.nextPage()
  events.openFilter()
  events.sections[0].choose(1)
  events.isFiltering = false
  await list.nextPage()
  expect([list.rows.length, ...subjects()]).toEqual([20, 1])

  events.openFilter()
  expect(events.sections[0].chosen).toBe(0)
  events.sections[0].choose(2)
  events.confirm()
  await vi.waitFor(() => expect(subjects()).toEqual([3]))
  expect(platform.sent('/getPreviewList').map(({ query }) => [query.subjectId, query.page])).toEqual([
    ['1', '1'],
    ['1', '2'],
    ['3', '1'],
  ])
  leave()
})

test.each([
  [1, 'ORAL', 'templateOral'],
  [1, 'OCR', 'templateEnglish'],
  [2, 'NORMAL', 'templateMath'],
  [3, 'NORMAL', 'templateChinese'],
])('a preview of subject %i, %s, opens %s once', async (subjectId, previewType, player) => {
  const { events, leave } = open()
  const preview = { subjectId, previewType, launchId: 7, assessmentId: 1.3e18, assessmentIdString: '13' }
  events.goToPreviewDetail(preview as Preview)
  await events.goToPreviewDetail(preview as Preview)
  expect(globalNavigator.pages.slice(1)).toMatchObject([
    {
      path: `pages/templates/${player}`,
      data: { channel: 'manageCheckPreview', subjectId, launchId: 7, assessmentId: '13', isReview: false },
    },
  ])
  leave()
})
