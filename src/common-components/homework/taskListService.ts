import { root } from '@/core/appState'
import { urlOf } from '@/core/config'
import { http } from '@/core/http'
import { device } from '@/platform/device'
import { type TaskRow, takeTextTwins } from './taskRecords'

/** What the pupil has chosen to see; whatever is left out is all, of classes the default one. */
export interface TaskFilter {
  statusIds?: number
  sessionIds?: number
  subjectIds?: number
}

interface TaskQuery extends TaskFilter {
  page: number
  pageSize: number
}

export function defaultClassId() {
  const { classList = [], classDft } = root.user ?? {}
  const chosen = classList.find(({ globalSessionId }) => globalSessionId === classDft?.globalSessionId)
  return (chosen ?? classList[0])?.globalSessionId
}

async function ask(path: string, query: TaskQuery, more: [string, unknown][] = []) {
  const { page, pageSize, statusIds, sessionIds = defaultClassId(), subjectIds } = query
  if (!sessionIds) return []
  const address = urlOf('appStudentBasePath', path, [
    ['page', page],
    ['pageSize', pageSize],
    ['statusIds', statusIds],
    ['sessionIds', sessionIds],
    ['subjectIds', subjectIds],
    ...more,
  ])
  const { data } = await http.page<TaskRow>(address)
  return takeTextTwins(data.rows)
}

/** Parents look at their child's homework in WeChat. */
const FAMILY = device.inWeChatBrowser ? 'ForWechatFamily' : ''

export const taskListService = {
  /** Homework whose deadline lies ahead. */
  latestTaskList: (query: TaskQuery) => ask(`/sec/currentAssessments${FAMILY}`, query),
  historyTaskList: (query: TaskQuery) => ask(`/sec/historyAssessments${FAMILY}`, query),
  /** The two newest, for the home page. */
  async newestTasks() {
    const rows = await ask('/sec/currentAssessments', { page: 1, pageSize: 2 }, [['mostLastFlag', true]])
    return rows.flatMap(({ items }) => items ?? []).reverse()
  },
}
