import { reactive } from 'vue'
import { followTasks } from '@/common-components/homework/followTasks'
import { taskListService } from '@/common-components/homework/taskListService'
import type { TaskItem } from '@/common-components/homework/taskRecords'
import type { usePage } from '@/core/page'

const CORRECTED = ['STATUS_NO_NEED', 'STATUS_HAS_BEEN']

const isDone = ({ statusId, emendStatus = '' }: TaskItem) =>
  CORRECTED.includes(emendStatus) || (statusId === 3 && emendStatus === 'STATUS_NULL')

/** The two newest homeworks of the default class. */
export function newestHomework(page: Pick<ReturnType<typeof usePage>, 'latest' | 'on'>) {
  const newest = page.latest()
  const events = reactive({
    lastestItem: [] as TaskItem[],
    isLoaded: false,
    failed: false,
    getHomeworkLastest,
  })

  /** What stands there stays until its successors have come. */
  async function getHomeworkLastest() {
    events.isLoaded = events.lastestItem.length > 0
    events.failed = false
    try {
      events.lastestItem = await newest(taskListService.newestTasks())
    } catch {
      events.failed = !events.lastestItem.length
    }
    events.isLoaded = true
  }

  followTasks(page, change => {
    const before = events.lastestItem
    events.lastestItem = before.map(change)
    // What is done makes room for the next homework.
    if (events.lastestItem.some((task, index) => isDone(task) && !isDone(before[index]))) getHomeworkLastest()
  })
  return events
}
