import { reactive } from 'vue'
import { root } from '@/core/appState'
import { urlOf } from '@/core/config'
import { http } from '@/core/http'
import { globalNavigator } from '@/core/navigator'
import { usePage } from '@/core/page'
import { SettingsService } from '@/core/settingsService'
import { type HomeworkTask, launchOf } from './homeworkLaunch'

interface Day {
  time: number
  currentServerTime: number
  items: HomeworkTask[]
}

const lastestTaskList = () =>
  http.get<{ rows: Day[] }>(
    urlOf('appStudentBasePath', '/sec/currentAssessments', [
      ['page', 1],
      ['pageSize', 50],
      ['statusIds', ''],
      ['sessionIds', root.user?.classList[0]?.globalSessionId],
      ['subjectIds', ''],
    ]),
  )

/** The pupil's homework in short; the homework centre will take its place. */
export function homeworkController() {
  const page = usePage()
  const newest = page.latest()
  const events = reactive({ days: [] as Day[], loading: true, failed: false, load, open, practise })

  async function load() {
    Object.assign(events, { loading: true, failed: false })
    try {
      events.days = (await newest(lastestTaskList())).data.rows
    } catch {
      events.failed = true
    }
    events.loading = false
  }

  function open(itemsIndex: number, itemIndex: number) {
    const task = events.days[itemsIndex].items[itemIndex]
    SettingsService.set('currentItem', { channel: 'lastest', itemsIndex, itemIndex, param: task })
    const { path, item } = launchOf(task, root.user?.ubuserId)
    if (path) globalNavigator.pushPage(path, { data: item })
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

  page.on('currentItem', ({ param }) => {
    const fresh = (param as Day[] | null)?.[0]?.items[0]
    for (const { items } of events.days) {
      const index = items.findIndex(task => task.assessmentIdString === fresh?.assessmentIdString)
      if (fresh && index >= 0) items[index] = fresh
    }
  })
  load()
  return events
}
