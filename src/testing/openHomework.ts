import { expect, onTestFinished, vi } from 'vitest'
import type { VNode } from 'vue'
import type { LaunchItem } from '@/common-components/homework/launchItem'
import { globalNavigator } from '@/core/navigator'
import { notices } from '@/core/notices'
import { storeToken } from '@/core/session'
import { english } from '@/templates/english/settings'
import { testPageController } from '@/templates/player/player'
import type { usePlatform } from './platform'
import { runPage } from './runPage'

export type OpenTest = NonNullable<ReturnType<typeof testPageController>['test']['value']>

/** Opens a sample homework in the player; `draw` shows as much of it as a test needs. */
export async function openHomework(
  platform: ReturnType<typeof usePlatform>,
  title: string,
  more: Partial<LaunchItem> = {},
  draw?: (test: OpenTest) => VNode | null,
) {
  const pupil = platform.state.pupils[0]
  localStorage.setItem('userid', String(pupil.user.ubuserId))
  storeToken({ ...platform.state.sessions.open(pupil), refresh_token: '' })
  const answer = await platform.fetch(
    new Request('https://www.example.test/api/app-student/v2/sec/currentAssessments?page=1&pageSize=99', {
      headers: { Authorization: `Bearer ${localStorage.getItem('access_token')}` },
    }),
  )
  const { rows } = await answer.json()
  const task = rows
    .flatMap(({ items }: { items: { title: string }[] }) => items)
    .find((item: { title: string }) => item.title === title)
  const item: LaunchItem = {
    channel: 'homework',
    statusId: task.statusId,
    assessmentId: task.assessmentIdString,
    sessionUserTrackingId: task.sessionUserTrackingIdString,
    sessionId: task.sessionId,
    ...more,
  }
  notices.alerts.length = 0
  const run = runPage(
    () => testPageController(english),
    item,
    undefined,
    ({ test }) => (draw && test.value ? draw(test.value) : null),
  )
  run.show()
  await vi.waitFor(() => expect(run.events.test.value).toBeDefined())
  const player = run.events.test.value as OpenTest
  function end() {
    player.submitData.IsAssessmentCompleted = true
    run.leave()
  }
  // What it still had to save would reach the next test.
  onTestFinished(end)
  return { ...run, player, end, close: vi.spyOn(globalNavigator, 'close').mockImplementation(() => {}) }
}
