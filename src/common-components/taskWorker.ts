import { listen } from '@/core/broadcast'
import { rootConfig } from '@/core/config'
import { BaiduStorage } from '@/core/objectStorage'
import { keep } from '@/core/storedRecord'
import { fileNameOf } from '@/core/util'
import { FileGone } from '@/platform/files'
import { lifecycle } from '@/platform/lifecycle'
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

/** Seconds until the next retry, by the number of failed attempts. After the last one a task is parked. */
const PAUSES = [0, 5, 30]
const PARKED = 300
/** Timeout for the caller of `push`, in milliseconds. The upload itself goes on. */
const PATIENCE = 8000

/** The queue, and the parked tasks. They live in the local storage alone. */
type StoredList = 'taskWorkerDB' | 'taskTempDB'

/** Kept in memory where the storage is full. */
const unstored: Partial<Record<StoredList, QueuedTask[]>> = {}

/** Skips broken entries: one would block the whole queue, and the pages that start it. */
function read(list: StoredList): QueuedTask[] {
  try {
    const tasks: QueuedTask[] = unstored[list] ?? JSON.parse(localStorage.getItem(list) ?? '[]')
    return tasks.filter(task => task?.uuid && task.address)
  } catch {
    return []
  }
}

function save(list: StoredList, tasks: QueuedTask[]) {
  const text = JSON.stringify(tasks)
  keep(list, text)
  unstored[list] = localStorage.getItem(list) === text ? undefined : tasks
}

const without = (tasks: QueuedTask[], some: ITask[]) =>
  tasks.filter(({ uuid }) => !some.some(other => other.uuid === uuid))

let isStarted = false
let isUploading = false
let nextTry: ReturnType<typeof setTimeout> | undefined
/** The callers of `push` that wait for the first attempt, by the uuid of the task. */
const waiting = new Map<string, () => void>()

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
  if (!task || isUploading || !isStarted) return
  clearTimeout(nextTry)
  isUploading = true
  const isOver = await upload(task).then(
    () => true,
    error => error instanceof FileGone,
  )
  isUploading = false

  const others = without(read('taskWorkerDB'), [task])
  const times = task.times + 1
  if (isOver) save('taskWorkerDB', others)
  else if (times < PAUSES.length) save('taskWorkerDB', [...others, { ...task, times }])
  else {
    save('taskTempDB', [...without(read('taskTempDB'), [task]), { ...task, times: 0 }])
    save('taskWorkerDB', others)
  }
  waiting.get(task.uuid)?.()
  goOn()
}

/** New tasks are sent at once; failed ones pause before the retry. */
function goOn() {
  const [next] = read('taskWorkerDB')
  if (next) nextTry = setTimeout(uploadNext, PAUSES[next.times] * 1000)
  else if (read('taskTempDB').length) nextTry = setTimeout(taskWorker.start, PARKED * 1000)
}

/**
 * Uploads the recordings in the background, one at a time. No recording is ever dropped while its file
 * exists: its task is in one of the two stored lists at every moment, since the list that gains it is
 * written first.
 */
export const taskWorker = {
  /** Retries all tasks now, the parked ones too: when home or a test opens, and when the network returns. */
  start() {
    isStarted = true
    const parked = read('taskTempDB')
    if (parked.length) {
      // An app that ended between two writes has left a task in both lists.
      save('taskWorkerDB', [...without(read('taskWorkerDB'), parked), ...parked])
      save('taskTempDB', [])
    }
    void uploadNext()
  },

  /** Resolves once the task has arrived, or has to wait for another attempt. */
  push(task: ITask) {
    save('taskWorkerDB', [...read('taskWorkerDB'), { ...task, status: 'wait', times: 0 }])
    void uploadNext()
    return new Promise<void>(resolve => {
      waiting.set(task.uuid, resolve)
      setTimeout(resolve, PATIENCE)
    }).finally(() => waiting.delete(task.uuid))
  },

  /** The names of files that must not be deleted yet. */
  waitingFiles: () =>
    [...read('taskWorkerDB'), ...read('taskTempDB')].map(({ address }) => fileNameOf(address)),
}

const startAgain = () => isStarted && taskWorker.start()
window.addEventListener('online', startAgain)
lifecycle.onResume(startAgain)
// Uploads need no session, so signing out doesn't wait for them.
listen('signingOut', taskWorker.start)
