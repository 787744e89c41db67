import { reactive } from 'vue'
import { followTasks } from '@/common-components/homework/followTasks'
import { defaultClassId, taskListService } from '@/common-components/homework/taskListService'
import type { TaskItem } from '@/common-components/homework/taskRecords'
import type { PageLife } from '@/core/page'

const CORRECTED = ['STATUS_NO_NEED', 'STATUS_HAS_BEEN']

const isDone = ({ statusId, emendStatus = '' }: TaskItem) =>
  CORRECTED.includes(emendStatus) || (statusId === 3 && emendStatus === 'STATUS_NULL')

/** The two newest homeworks of the default class. */
export function newestHomework(page: PageLife) {
  const newest = page.latest()
  let classId: number | undefined
  const events = reactive({
    tasks: [] as TaskItem[],
    isLoaded: false,
    failed: false,
    load,
  })

  /** The old homework stays on the screen while the new loads, unless the class has changed. */
  async function load() {
    const wanted = defaultClassId()
    if (wanted !== classId) events.tasks = []
    classId = wanted
    events.isLoaded = events.tasks.length > 0
    events.failed = false
    try {
      events.tasks = await newest(taskListService.newestTasks())
    } catch {
      events.failed = !events.tasks.length
    }
    events.isLoaded = true
  }

  followTasks(page, change => {
    const before = events.tasks
    events.tasks = before.map(change)
    // A finished homework makes room for the next one.
    if (events.tasks.some((task, index) => isDone(task) && !isDone(before[index]))) load()
  })
  return events
}
