import { beforeEach, expect, test, vi } from 'vitest'
import { http } from '@/core/http'
import { type FileEntry, files } from '@/platform/files'
import { fileTransfer } from '@/platform/fileTransfer'
import { type ITask, taskWorker } from './taskWorker'

type StoredList = 'taskWorkerDB' | 'taskTempDB'

const task = (uuid: string) => ({
  uuid,
  address: `file:///${uuid}.wav`,
  contentType: 'audio/wav',
  name: `${uuid}.wav`,
})
const stored = (list: StoredList): ITask[] => JSON.parse(localStorage.getItem(list) ?? '[]')
const ids = (list: StoredList) => stored(list).map(({ uuid }) => uuid)
const idle = () => new Promise(resolve => setTimeout(resolve))

const attempts: string[] = []
const failing = new Set<string>()

beforeEach(() => {
  attempts.length = 0
  failing.clear()
  vi.spyOn(files, 'resolve').mockImplementation(async url => ({ url, size: 1, type: '' }) as FileEntry)
  vi.spyOn(fileTransfer, 'upload').mockImplementation(async (_, address) => {
    const path = address.slice(address.indexOf('/studentvoice'))
    attempts.push(path)
    if (failing.has(path)) throw new Error('refused')
    return { response: '' }
  })
  vi.spyOn(http, 'post').mockResolvedValue({ status: 200, data: '', headers: {} })
  taskWorker.link()
})

const A = '/studentvoice/resources/a/a1'
const B = '/studentvoice/resources/b/b1'

test('a task waits in storage for the start, then it is uploaded and registered', async () => {
  taskWorker.push(task('A1'))
  await idle()
  expect(attempts).toEqual([])
  expect(stored('taskWorkerDB')).toEqual([{ ...task('A1'), status: 'wait', times: 0 }])

  taskWorker.start()
  await idle()
  expect(attempts).toEqual([A])
  expect(http.post).toHaveBeenCalledExactlyOnceWith(
    expect.stringMatching(
      /\/static\/trx\/metadata\?resourceId=a1&fileName=A1\.wav&contentType=audio%2Fwav&storageLocationCode=/,
    ),
  )
  expect(ids('taskWorkerDB')).toEqual([])
})

test('a failing task lets the others pass, is parked after three attempts and comes back last', async () => {
  failing.add(A)
  taskWorker.push(task('A1'))
  taskWorker.push(task('B1'))
  taskWorker.start()
  await idle()
  expect(attempts).toEqual([A, B, A, A])
  expect(ids('taskWorkerDB')).toEqual([])
  expect(stored('taskTempDB')).toEqual([{ ...task('A1'), status: 'wait', times: 0 }])

  taskWorker.stop()
  taskWorker.push(task('C1'))
  taskWorker.link()
  expect(ids('taskWorkerDB')).toEqual(['C1', 'A1'])
  expect(ids('taskTempDB')).toEqual([])
})

test('a task whose last attempt the end of the app cut short is tried once more, then parked', async () => {
  const cutShort = { ...task('A1'), status: 'processing', times: 3 }
  localStorage.setItem('taskWorkerDB', JSON.stringify([cutShort]))
  failing.add(A)
  taskWorker.link()
  taskWorker.start()
  await idle()
  expect(attempts).toEqual([A])
  expect(ids('taskTempDB')).toEqual(['A1'])
})

test('a recording that could not be registered is uploaded again', async () => {
  vi.mocked(http.post).mockRejectedValueOnce({ status: 500 })
  taskWorker.start()
  taskWorker.push(task('A1'))
  await idle()
  expect(attempts).toEqual([A, A])
  expect([...ids('taskWorkerDB'), ...ids('taskTempDB')]).toEqual([])
})

test.each(['succeeds', 'fails'])(
  'an upload that %s after a new link leaves the new queue alone',
  async end => {
    let finish = () => {}
    vi.mocked(fileTransfer.upload).mockImplementationOnce(
      () =>
        new Promise((resolve, reject) => {
          finish = end === 'fails' ? reject : () => resolve({ response: '' })
        }),
    )
    taskWorker.start()
    taskWorker.push(task('A1'))
    taskWorker.push(task('B1'))
    await idle()
    taskWorker.link()
    finish()
    await idle()
    expect(ids('taskWorkerDB')).toEqual(['A1', 'B1'])
    expect(attempts).toEqual([])

    taskWorker.start()
    await idle()
    expect(attempts).toEqual([A, B])
  },
)

test.each([0, 1, 2, 3, 4, 5, 6])('an app that ends after %i writes keeps the recording', async writes => {
  taskWorker.push(task('A1'))
  failing.add(A)
  const { setItem } = localStorage
  const storage = vi.spyOn(localStorage, 'setItem').mockImplementation((key, value) => {
    if (writes-- > 0) setItem.call(localStorage, key, value)
  })
  taskWorker.start()
  await idle()
  taskWorker.link()
  expect(writes).toBeLessThanOrEqual(0)

  storage.mockRestore()
  taskWorker.link()
  expect(ids('taskWorkerDB')).toEqual(['A1'])
  expect(ids('taskTempDB')).toEqual([])
})
