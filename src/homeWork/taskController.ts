import { reactive } from 'vue'
import { showGuides } from '@/common-components/guides/guides'
import type { TaskFilter } from '@/common-components/homework/taskListService'
import { root } from '@/core/appState'
import { globalNavigator } from '@/core/navigator'
import { keep } from '@/core/storedRecord'
import { useTaskFilters } from './taskFilters'
import { taskListController } from './taskListController'

const NOTICE_KEY = 'needShowClassNotice'

/** All homework of the pupil: what is due, and what was. */
export function taskController() {
  let filter: TaskFilter = {}
  const lists = [taskListController('latest', () => filter), taskListController('history', () => filter)]
  const filters = useTaskFilters()

  const events = reactive({
    lists,
    activeIndex: 0,

    showNotice: (root.user?.classList.length ?? 0) > 1 && localStorage.getItem(NOTICE_KEY) !== 'no',
    closeNotice() {
      events.showNotice = false
      keep(NOTICE_KEY, 'no')
    },

    toWorkbooks: () => globalNavigator.pushPage('pages/playList/practice'),
    filters,
    isFiltering: false,
    async openFilter() {
      events.isFiltering = true
      await filters.load()
    },
    /** Only this changes the lists; closing the drawer doesn't. */
    applyFilter() {
      filter = filters.marked()
      for (const { list } of lists) list.restart()
      events.isFiltering = false
    },
  })

  showGuides({ flag: 'workCenter', target: 'filter', text: '点这里，换班级和学科' })
  return events
}
