import { urlOf } from '@/core/config'
import { http } from '@/core/http'

/** One homework as the lists hold it. */
export interface TaskItem {
  assessmentId: number | string
  assessmentIdString?: string
  sessionUserTrackingId: number | string
  sessionUserTrackingIdString?: string
  [field: string]: unknown
}

/** The homework of one day. */
export interface TaskRow {
  time: number
  currentServerTime: number
  items: TaskItem[]
}

export const getTaskItemService = {
  getTaskItem: (assessmentId: unknown, sessionId: unknown) =>
    http.get<TaskRow[]>(
      urlOf('appStudentBasePath', '/sec/getSpecificAssessment', { assessmentId, sessionId }),
    ),

  getSpecificExercises: (param: { suitId: unknown; userId: unknown }) =>
    http.get(urlOf('selfStudyBasePath', '/sec/getSpecificExercises', param)),
}

/** Long ids lose digits as numbers: wherever an exact text twin came along, it takes their place. */
export function withTextTwins<T extends object>(record: T): T {
  for (const [key, twin] of Object.entries(record)) {
    const name = key.replace(/String$/, '')
    if (name !== key && twin && name in record) (record as Record<string, unknown>)[name] = twin
  }
  return record
}

export function replaceNumberToString_specific(rows: TaskRow[]) {
  for (const { items } of rows) items.forEach(withTextTwins)
  return rows
}
