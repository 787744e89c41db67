import { rootConfig } from '@/core/config'
import { BaiduStorage } from '@/core/objectStorage'
import { audioRecordService } from './audioRecordService'

/** A recording on its way to the server. The queue adds the last two fields. */
export interface ITask {
  /** The file's name without its ending. */
  uuid: string
  address: string
  contentType: string
  name: string
  status?: 'wait' | 'processing'
  /** Attempts since it was pushed or last parked. */
  times?: number
}

type QueuedTask = Required<ITask>

const ATTEMPTS = 3

type StoredList = 'taskWorkerDB' | 'taskTempDB'

const read = (list: StoredList): QueuedTask[] => JSON.parse(localStorage.getItem(list) ?? '[]')
const save = (list: StoredList, tasks: QueuedTask[]) => localStorage.setItem(list, JSON.stringify(tasks))

let queue: QueuedTask[] = []
/** The task whose upload is in flight. */
let currentTask: QueuedTask | undefined
let stopped = true

async function upload({ uuid, address, contentType, name }: ITask) {
  const id = uuid.toLowerCase()
  const storage = new BaiduStorage(rootConfig.baiduCloudConfig)
  await new Promise((resolve, reject) =>
    storage.putBlob(address, undefined, `/studentvoice/resources/${id[0]}/${id}`, resolve, reject),
  )
  const { storageLocationCode } = rootConfig
  await audioRecordService.recordAudioUUID({
    resourceId: id,
    fileName: name,
    contentType,
    storageLocationCode,
  })
}

function uploadNext() {
  const [task] = queue
  if (!task || currentTask || stopped) return
  currentTask = task
  task.status = 'processing'
  task.times++
  upload(task).then(
    () => settle(task, true),
    () => settle(task, false),
  )
}

function settle(task: QueuedTask, isDone: boolean) {
  // The queue was loaded anew meanwhile and holds its own copy of the task.
  if (task !== currentTask) return
  currentTask = undefined
  queue.shift()
  if (!isDone) {
    task.status = 'wait'
    if (task.times >= ATTEMPTS) save('taskTempDB', [...read('taskTempDB'), { ...task, times: 0 }])
    else queue.push(task)
  }
  save('taskWorkerDB', queue)
  uploadNext()
}

/**
 * Uploads the recordings behind the pupil's back, one at a time. No recording is ever dropped: its task is
 * in one of the two stored lists at every moment, since the list that gains it is written first.
 */
export const taskWorker = {
  /** Every page that records, and home, loads the stored tasks anew; they wait for `start`. */
  link() {
    taskWorker.clear()
    const parked = read('taskTempDB')
    const isParked = new Set(parked.map(({ uuid }) => uuid))
    // An app that ended between two writes has left a task in both lists.
    queue = [...read('taskWorkerDB').filter(({ uuid }) => !isParked.has(uuid)), ...parked]
    save('taskWorkerDB', queue)
    save('taskTempDB', [])
  },

  start() {
    stopped = false
    uploadNext()
  },

  push(task: ITask) {
    queue.push({ ...task, status: 'wait', times: task.times ?? 0 })
    save('taskWorkerDB', queue)
    uploadNext()
  },

  /** An upload in flight still ends. */
  stop() {
    stopped = true
  },

  /** Forgets the tasks in memory; the stored ones stay. */
  clear() {
    queue = []
    currentTask = undefined
    stopped = true
  },
}
