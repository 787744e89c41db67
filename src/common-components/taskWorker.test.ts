import { setTimeout as sleep } from 'node:timers/promises'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { broadcast } from '@/core/broadcast'
import { notices } from '@/core/notices'
import { files } from '@/platform/files'
import { keepFile } from '@/platform/filesWeb'
import { usePlatform } from '@/testing/platform'
import { type ITask, taskWorker } from './taskWorker'

type StoredList = 'taskWorkerDB' | 'taskTempDB'

const platform = usePlatform()

const task = (uuid: string) => ({
  uuid,
  address: `recordings/${uuid}.wav`,
  contentType: 'audio/wav',
  name: `${uuid}.wav`,
})
const stored = (list: StoredList): ITask[] => JSON.parse(localStorage.getItem(list) ?? '[]')
const ids = (list: StoredList) => stored(list).map(({ uuid }) => uuid)

/** Which recordings went to the storage so far, in order. */
const attempts = () => platform.sent('/storage/').map(({ path }) => path.slice(-2))

/** Seconds go by, and what they have begun comes to its end. */
async function pass(seconds: number) {
  for (let second = 0; second < seconds; second++) {
    await vi.advanceTimersByTimeAsync(1000)
    await sleep(5)
  }
}
const arrived = () => vi.waitFor(() => expect(ids('taskWorkerDB')).toEqual([]))

beforeEach(async () => {
  notices.alerts = []
  for (const uuid of ['A1', 'B1', 'C1'])
    await keepFile(task(uuid).address, new Blob([uuid], { type: 'audio/wav' }))
})
afterEach(() => void vi.useRealTimers())

test('a task waits in storage for the start, then it is uploaded and registered', async () => {
  taskWorker.push(task('A1'))
  expect(stored('taskWorkerDB')).toEqual([{ ...task('A1'), status: 'wait', times: 0 }])
  expect(platform.received).toEqual([])

  taskWorker.start()
  await arrived()
  expect(platform.received).toMatchObject([
    { method: 'PUT', path: '/storage/recordings/studentvoice/resources/a/a1' },
    {
      method: 'POST',
      path: '/api/zcommon/v1/static/trx/metadata',
      query: { resourceId: 'a1', fileName: 'A1.wav', contentType: 'audio/wav' },
    },
  ])
  const address = 'https://www.example.test/api/zcommon/v1/static/trx/resource?resourceId=a1'
  expect(await (await platform.fetch(address)).text()).toBe('A1')
})

test('a failing task lets the others pass, and is tried again after ever longer pauses', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  platform.fail('/a/a1', 503, { times: 3 })
  taskWorker.push(task('A1'))
  taskWorker.push(task('B1'))
  await pass(3)
  expect(attempts()).toEqual(['a1', 'b1'])
  await pass(6)
  expect(attempts()).toEqual(['a1', 'b1', 'a1'])
  await pass(25)
  expect(attempts()).toHaveLength(3)
  await pass(7)
  expect(attempts()).toEqual(['a1', 'b1', 'a1', 'a1'])
  expect([stored('taskWorkerDB'), stored('taskTempDB')]).toEqual([
    [],
    [{ ...task('A1'), status: 'wait', times: 0 }],
  ])
  await pass(303)
  expect(attempts()).toHaveLength(5)
  expect([ids('taskWorkerDB'), ids('taskTempDB')]).toEqual([[], []])
})

test.each<[string, () => unknown]>([
  ['the network returns', () => window.dispatchEvent(new Event('online'))],
  ['the pupil signs out', () => broadcast('signingOut', [])],
  ['home or a test opens', taskWorker.start],
])('nothing waits any longer when %s', async (_, act) => {
  localStorage.setItem('taskTempDB', JSON.stringify([task('B1')]))
  platform.fail('/a/a1', 0)
  await taskWorker.push(task('A1'))
  expect(attempts()).toEqual(['a1'])
  act()
  await arrived()
  expect(attempts()).toEqual(['a1', 'a1', 'b1'])
})

test('a recording that finds no network for its registration is uploaded again, and nobody is told', async () => {
  platform.fail('/metadata', 0)
  await taskWorker.push(task('A1'))
  taskWorker.start()
  await arrived()
  expect(attempts()).toEqual(['a1', 'a1'])
  expect(notices.alerts).toEqual([])
})

test('nobody waits for a recording on a dead line', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  let end = () => {}
  const line = new Promise<never>((_, reject) => {
    end = () => reject(new Error('broken off'))
  })
  vi.spyOn(files, 'resolve').mockReturnValueOnce(line)
  const goOn = vi.fn()
  taskWorker.push(task('A1')).then(goOn)
  await pass(7)
  expect(goOn).not.toHaveBeenCalled()
  await pass(2)
  expect(goOn).toHaveBeenCalled()
  end()
  await pass(6)
  expect(ids('taskWorkerDB')).toEqual([])
})

test('a full storage keeps no recording from being sent', async () => {
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
  platform.fail('/a/a1', 503)
  await taskWorker.push(task('A1'))
  expect(taskWorker.waitingFiles()).toEqual(['A1.wav'])
  taskWorker.start()
  await vi.waitFor(() => expect(taskWorker.waitingFiles()).toEqual([]))
  expect(attempts()).toEqual(['a1', 'a1'])
})

test('a task whose file the browser has dropped goes; one whose file cannot be read now stays', async () => {
  await files.remove(task('A1').address)
  await taskWorker.push(task('A1'))
  await arrived()

  vi.spyOn(files, 'resolve').mockRejectedValue(new Error('no access'))
  await taskWorker.push(task('B1'))
  expect(ids('taskWorkerDB')).toEqual(['B1'])
})

test.each(['null', '{}', '[{"uuid":"A1","addr', '[null, 5]'])(
  'a stored list that reads %s is empty',
  async text => {
    localStorage.setItem('taskWorkerDB', text)
    localStorage.setItem('taskTempDB', text)
    taskWorker.start()
    taskWorker.push(task('B1'))
    await arrived()
    expect(attempts()).toEqual(['b1'])
  },
)

test('whenever the app ends, the recording is found once afterwards', async () => {
  const { setItem } = localStorage
  const moments: Record<string, string>[] = []
  vi.spyOn(localStorage, 'setItem').mockImplementation((key, value) => {
    setItem.call(localStorage, key, value)
    moments.push({ ...localStorage })
  })
  vi.spyOn(files, 'resolve').mockRejectedValue(new Error('no access'))
  taskWorker.push(task('A1'))
  for (let attempt = 1; attempt <= 3; attempt++) {
    await vi.waitFor(() => expect(moments.length).toBeGreaterThan(attempt))
    taskWorker.start()
  }
  for (const moment of moments.slice()) {
    const all = ['taskWorkerDB', 'taskTempDB'].flatMap(list => JSON.parse(moment[list] ?? '[]') as ITask[])
    expect(new Set(all.map(({ uuid }) => uuid))).toEqual(new Set(['A1']))
  }
})
