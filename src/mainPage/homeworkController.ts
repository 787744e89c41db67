import { reactive } from 'vue'
import { followTasks } from '@/common-components/homework/followTasks'
import { taskListService } from '@/common-components/homework/taskListService'
import type { TaskItem } from '@/common-components/homework/taskRecords'
import { globalNavigator } from '@/core/navigator'
import { usePage } from '@/core/page'

/** The newest homework, and the doors to all others and to practice. */
export function homeworkController() {
  const page = usePage()
  const newest = page.latest()
  const events = reactive({
    tasks: [] as TaskItem[],
    loading: true,
    failed: false,
    load,
    openCentre: () => globalNavigator.pushPage('pages/homeWork/app/task'),
    practise,
  })

  async function load() {
    Object.assign(events, { loading: true, failed: false })
    try {
      events.tasks = await newest(taskListService.newestTasks())
    } catch {
      events.failed = true
    }
    events.loading = false
  }

  /** Everything that went wrong before, once more. */
  function practise() {
    const item = { channel: 'errorBook', prePage: 'errorBook', feature: 2, subjectId: 1, isFavoured: false }
    const lists = {
      unitIdList: [],
      assessmentOwnerIdList: [],
      questionTypeIdList: [],
      assessmentQuestionTaxonomyTypeList: [],
    }
    globalNavigator.pushPage('pages/templates/templateEnglish', { data: { ...item, ...lists } })
  }

  followTasks(page, change => {
    events.tasks = events.tasks.map(change)
  })
  load()
  return events
}
