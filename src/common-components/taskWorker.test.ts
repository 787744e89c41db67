import { beforeEach, expect, test, vi } from 'vitest'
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
const idle = () => vi.waitFor(() => expect(ids('taskWorkerDB')).toEqual([]), 4000)

beforeEach(async () => {
  notices.alerts = []
  for (const uuid of ['A1', 'B1', 'C1'])
    await keepFile(task(uuid).address, new Blob([uuid], { type: 'audio/wav' }))
  taskWorker.link()
})

test('a task waits in storage for the start, then it is uploaded and registered', async () => {
  taskWorker.push(task('A1'))
  expect(stored('taskWorkerDB')).toEqual([{ ...task('A1'), status: 'wait', times: 0 }])
  expect(platform.received).toEqual([])

  taskWorker.start()
  await idle()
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

test('whoever signs out leaves no recording behind', async () => {
  taskWorker.push(task('A1'))
  broadcast('signingOut', [])
  await idle()
  expect(attempts()).toEqual(['a1'])
})

test('a failing task lets the others pass, is parked after three attempts and comes back last', async () => {
  platform.fail('/a/a1', 503, { times: 3 })
  taskWorker.push(task('A1'))
  taskWorker.push(task('B1'))
  taskWorker.start()
  await idle()
  expect(attempts()).toEqual(['a1', 'b1', 'a1', 'a1'])
  expect(stored('taskTempDB')).toEqual([{ ...task('A1'), status: 'wait', times: 0 }])

  taskWorker.stop()
  taskWorker.push(task('C1'))
  taskWorker.link()
  expect(ids('taskWorkerDB')).toEqual(['C1', 'A1'])
  expect(ids('taskTempDB')).toEqual([])
})

test('a recording that finds no network for its registration is uploaded again, and nobody is told', async () => {
  platform.fail('/metadata', 0)
  taskWorker.start()
  taskWorker.push(task('A1'))
  await idle()
  expect(attempts()).toEqual(['a1', 'a1'])
  expect(ids('taskTempDB')).toEqual([])
  expect(notices.alerts).toEqual([])
})

test('a task whose file the browser has dropped goes; one whose file cannot be read now stays', async () => {
  await files.remove(task('A1').address)
  taskWorker.push(task('A1'))
  taskWorker.start()
  await idle()
  expect(ids('taskTempDB')).toEqual([])

  vi.spyOn(files, 'resolve').mockRejectedValue(new Error('no access'))
  taskWorker.push(task('B1'))
  await idle()
  expect(ids('taskTempDB')).toEqual(['B1'])
})

test.each(['null', '{}', '[{"uuid":"A1","addr', '[null, 5]'])(
  'a stored list that reads %s is empty',
  async text => {
    localStorage.setItem('taskWorkerDB', text)
    localStorage.setItem('taskTempDB', text)
    taskWorker.link()
    taskWorker.start()
    taskWorker.push(task('B1'))
    await idle()
    expect(attempts()).toEqual(['b1'])
  },
)

test.each([200, 503])(
  'an upload that ends with %i after a new link leaves the new queue alone',
  async status => {
    let goOn = () => {}
    const linked = new Promise<void>(resolve => {
      goOn = resolve
    })
    const { resolve } = files
    vi.spyOn(files, 'resolve').mockImplementationOnce(url => linked.then(() => resolve(url)))
    platform.fail('/a/a1', status)
    taskWorker.start()
    taskWorker.push(task('A1'))
    taskWorker.push(task('B1'))
    taskWorker.link()
    goOn()
    await vi.waitFor(() => expect(attempts()).toEqual(['a1']), 4000)
    await new Promise(late => setTimeout(late, 100))
    expect(ids('taskWorkerDB')).toEqual(['A1', 'B1'])
    expect(attempts()).toEqual(['a1'])

    taskWorker.start()
    await idle()
    expect(attempts()).toEqual(['a1', 'a1', 'b1'])
  },
)

test('whenever the app ends, the recording is found once afterwards', async () => {
  const { setItem } = localStorage
  const moments: Record<string, string>[] = []
  vi.spyOn(localStorage, 'setItem').mockImplementation((key, value) => {
    setItem.call(localStorage, key, value)
    moments.push({ ...localStorage })
  })
  platform.fail('/a/a1', 503, { times: 3 })
  taskWorker.start()
  taskWorker.push(task('A1'))
  await idle()
  taskWorker.link()
  expect(moments).toHaveLength(7)
  for (const moment of moments.slice()) {
    Object.assign(localStorage, moment)
    taskWorker.link()
    expect([ids('taskWorkerDB'), ids('taskTempDB')]).toEqual([['A1'], []])
  }
})
