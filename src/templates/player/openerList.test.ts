import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import type { LaunchItem } from '@/common-components/homework/launchItem'
import { root } from '@/core/appState'
import { listen } from '@/core/broadcast'
import { http } from '@/core/http'
import { notices } from '@/core/notices'
import { usePlatform } from '@/testing/platform'
import { assessmentIdOf, HOMEWORK } from '../../../server/templates/samples'
import { tellOpener } from './openerList'

/** Seconds are over at once, a minute never. */
vi.mock('@vueuse/core', async original => ({
  ...(await original<object>()),
  promiseTimeout: (pause: number) => new Promise<void>(done => pause < 60_000 && done()),
}))
const platform = usePlatform()
const homework: LaunchItem = {
  channel: 'homework',
  assessmentId: assessmentIdOf(HOMEWORK[0]),
  sessionId: 860142,
}

beforeEach(() => {
  vi.spyOn(console, 'debug').mockReturnValue()
  platform.signIn()
  // Nothing goes on in the next test.
  return () => {
    root.user = null
    notices.offline = false
  }
})

const anyAnswer = () => http.get('https://www.example.test/config/ClientConfig.json').catch(() => {})
const soon = () => new Promise(resolve => setTimeout(resolve, 40))

/** The first request fails; returns who hears of the homework. */
async function fail(status: number) {
  const hear = vi.fn()
  onTestFinished(listen('currentItem', hear))
  platform.fail('/getSpecificAssessment', status)
  void tellOpener(homework)
  await vi.waitFor(() =>
    expect(console.debug).toHaveBeenCalledWith('The list keeps its old item', status || -1),
  )
  await soon()
  return hear
}

test.each<[string, number, () => unknown]>([
  ['at once when the server has only stumbled', 500, () => {}],
  ['when the device has its network back', 0, () => dispatchEvent(new Event('online'))],
  ['when something else was answered', 0, anyAnswer],
])('a list hears later what has become of a test: %s', async (_, status, happens) => {
  const hear = await fail(status)
  if (!status) expect(hear).not.toHaveBeenCalled()
  await happens()
  await vi.waitFor(() => expect(hear).toHaveBeenCalledOnce())
})

test('nobody asks in the name of a pupil who has signed out', async () => {
  const hear = await fail(0)
  root.user = null
  await anyAnswer()
  await soon()
  expect(platform.sent('/getSpecificAssessment')).toHaveLength(1)
  expect(hear).not.toHaveBeenCalled()
})
