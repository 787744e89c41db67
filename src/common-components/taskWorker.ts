import { listen } from '@/core/broadcast'
import { rootConfig } from '@/core/config'
import { BaiduStorage } from '@/core/objectStorage'
import { filterPath } from '@/core/util'
import { FileGone } from '@/platform/files'
import { audioRecordService } from './audioRecordService'

/** A recording on its way to the server. */
export interface ITask {
  /** The file's name without its ending. */
  uuid: string
  address: string
  contentType: string
  name: string
}

interface QueuedTask extends ITask {
  status: 'wait'
  /** Attempts since it was pushed or last parked. */
  times: number
}

const ATTEMPTS = 3

/** The queue, and the tasks that are parked until the next link. Only what is stored counts. */
type StoredList = 'taskWorkerDB' | 'taskTempDB'

/** What is no task would block all others, and the pages that link the queue. */
function read(list: StoredList): QueuedTask[] {
  try {
    const tasks: QueuedTask[] = JSON.parse(localStorage.getItem(list) ?? '[]')
    return tasks.filter(task => task?.uuid && task.address)
  } catch {
    return []
  }
}

const save = (list: StoredList, tasks: QueuedTask[]) => localStorage.setItem(list, JSON.stringify(tasks))

const without = (tasks: QueuedTask[], some: ITask[]) =>
  tasks.filter(({ uuid }) => !some.some(other => other.uuid === uuid))

/** The task whose upload is in flight. */
let currentTask: QueuedTask | undefined
let stopped = true

async function upload({ uuid, address, contentType, name }: ITask) {
  const id = uuid.toLowerCase()
  await new BaiduStorage(rootConfig.baiduCloudConfig).putBlob(
    address,
    `/studentvoice/resources/${id[0]}/${id}`,
  )
  const { storageLocationCode } = rootConfig
  await audioRecordService.recordAudioUUID({
    resourceId: id,
    fileName: name,
    contentType,
    storageLocationCode,
  })
}

async function uploadNext() {
  const [task] = read('taskWorkerDB')
  if (!task || currentTask || stopped) return
  currentTask = task
  const isOver = await upload(task).then(
    () => true,
    error => error instanceof FileGone,
  )
  // The queue was linked anew meanwhile: the task's turn comes again.
  if (task !== currentTask) return
  currentTask = undefined

  const others = without(read('taskWorkerDB'), [task])
  const times = task.times + 1
  if (isOver) save('taskWorkerDB', others)
  else if (times < ATTEMPTS) save('taskWorkerDB', [...others, { ...task, times }])
  else {
    save('taskTempDB', [...read('taskTempDB'), { ...task, times: 0 }])
    save('taskWorkerDB', others)
  }
  void uploadNext()
}

/**
 * Uploads the recordings behind the pupil's back, one at a time. No recording is ever dropped while its file
 * exists: its task is in one of the two stored lists at every moment, since the list that gains it is
 * written first.
 */
export const taskWorker = {
  /** Every page that records, and home, brings the parked tasks back; all wait for `start`. */
  link() {
    currentTask = undefined
    stopped = true
    const parked = read('taskTempDB')
    // An app that ended between two writes has left a task in both lists.
    save('taskWorkerDB', [...without(read('taskWorkerDB'), parked), ...parked])
    save('taskTempDB', [])
  },

  start() {
    stopped = false
    void uploadNext()
  },

  push(task: ITask) {
    save('taskWorkerDB', [...read('taskWorkerDB'), { ...task, status: 'wait', times: 0 }])
    void uploadNext()
  },

  /** Names of the files that nobody may delete yet. */
  waitingFiles: () =>
    [...read('taskWorkerDB'), ...read('taskTempDB')].map(({ address }) => filterPath(address)),

  /** An upload in flight still ends. */
  stop() {
    stopped = true
  },
}

// They need no session: the login page doesn't wait for them.
listen('signingOut', taskWorker.start)
