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

/** Seconds until the next attempt, by the number of those that have failed. After the last one a task is parked. */
const PAUSES = [0, 5, 30]
const PARKED = 300
/** Milliseconds that anybody waits for a recording. */
const PATIENCE = 8000

/** The queue, and the tasks that are parked. Only what is stored counts. */
type StoredList = 'taskWorkerDB' | 'taskTempDB'

/** What a full storage has refused. */
const unstored: Partial<Record<StoredList, QueuedTask[]>> = {}

/** What is no task would block all others, and the pages that start the queue. */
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
/** Who waits for the first attempt at a task. */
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

/** What has not failed yet goes at once; a network that has just refused something needs time. */
function goOn() {
  const [next] = read('taskWorkerDB')
  if (next) nextTry = setTimeout(uploadNext, PAUSES[next.times] * 1000)
  else if (read('taskTempDB').length) nextTry = setTimeout(taskWorker.start, PARKED * 1000)
}

/**
 * Uploads the recordings behind the pupil's back, one at a time. No recording is ever dropped while its file
 * exists: its task is in one of the two stored lists at every moment, since the list that gains it is
 * written first.
 */
export const taskWorker = {
  /** Home, every test and a network that returns bring the parked tasks back, and send what waits without a pause. */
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

  /** Names of the files that nobody may delete yet. */
  waitingFiles: () =>
    [...read('taskWorkerDB'), ...read('taskTempDB')].map(({ address }) => fileNameOf(address)),
}

const startAgain = () => isStarted && taskWorker.start()
window.addEventListener('online', startAgain)
lifecycle.onResume(startAgain)
// They need no session: the login page doesn't wait for them.
listen('signingOut', taskWorker.start)
