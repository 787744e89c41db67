import type { PageLife } from '@/core/page'
import type { TaskItem, TaskRow } from './taskRecords'

const EMEND_STATUS = {
  correction_finished: 'STATUS_HAS_BEEN',
  correction_need_to_be: 'STATUS_TO_BE',
  correction_no_need_to_be: 'STATUS_NO_NEED',
}

type Change = (task: TaskItem) => TaskItem

/** Updates a list when its homework changes on other pages. `apply` has to pass each task of the list to the change. */
export function followTasks(page: PageLife, apply: (change: Change) => void) {
  function replace(id: unknown, change: Change) {
    apply(task => (task.sessionUserTrackingId === id ? change(task) : task))
  }

  page.on('currentItem', ({ param }) => {
    const fresh = (param as TaskRow[] | null)?.[0]?.items?.[0]
    if (fresh) replace(fresh.sessionUserTrackingId, () => fresh)
  })
  page.on('change_homework_list_correction_status', ({ item, status }) => {
    const emendStatus = status && EMEND_STATUS[status]
    if (emendStatus) replace(item.sessionUserTrackingId, task => ({ ...task, emendStatus }))
  })
}
