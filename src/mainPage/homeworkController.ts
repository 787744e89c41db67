import { reactive } from 'vue'
import { openHomework } from '@/common-components/homework/router'
import { replaceNumberToString_specific, type TaskRow } from '@/common-components/homework/taskRecords'
import { root } from '@/core/appState'
import { urlOf } from '@/core/config'
import { http } from '@/core/http'
import { globalNavigator } from '@/core/navigator'
import { usePage } from '@/core/page'

const lastestTaskList = () =>
  http.get<{ rows: TaskRow[] }>(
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
  const events = reactive({
    days: [] as TaskRow[],
    loading: true,
    failed: false,
    load,
    openHomework,
    practise,
  })

  async function load() {
    Object.assign(events, { loading: true, failed: false })
    try {
      events.days = replaceNumberToString_specific((await newest(lastestTaskList())).data.rows)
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

  page.on('currentItem', ({ param }) => {
    const fresh = (param as TaskRow[] | null)?.[0]?.items[0]
    for (const { items } of events.days) {
      const index = items.findIndex(task => task.assessmentId === fresh?.assessmentId)
      if (fresh && index >= 0) items[index] = fresh
    }
  })
  load()
  return events
}
