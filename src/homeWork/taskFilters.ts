import { computed, reactive } from 'vue'
import type { TaskFilter } from '@/common-components/homework/taskListService'
import { root } from '@/core/appState'
import { urlOf } from '@/core/config'
import { http, reasonOf } from '@/core/http'
import { usePage } from '@/core/page'

interface ClassSubjects {
  globalSessionId: number
  className: string
  subjectList: { subjectId: number; subjectTitle: string }[]
}

const getClassAndSubject = () =>
  http.get<ClassSubjects[]>(urlOf('appStudentBasePath', '/sec/getClassWithSubject'))

const STATUSES = [
  { title: '全部状态', id: undefined },
  { title: '已完成', id: 3 },
  { title: '未完成', id: 2 },
]

/** What the pupil marks in the drawer; the marks stay as long as the page. */
export function taskFilters() {
  const newest = usePage().latest()
  const marks = reactive({ status: 0, class: 0, subject: 0 })
  const choices = reactive({ classes: [] as ClassSubjects[] })

  const subjects = computed(() => {
    const { subjectList = [] } = choices.classes[marks.class] ?? {}
    const all = { title: '全部学科', id: undefined }
    return subjectList.length
      ? [all, ...subjectList.map(({ subjectId, subjectTitle }) => ({ title: subjectTitle, id: subjectId }))]
      : []
  })
  /** The class chosen last may have fewer subjects. */
  const subject = computed(() => (subjects.value[marks.subject] ? marks.subject : 0))

  const section = (title: string, mark: keyof typeof marks, chosen: number, names: string[]) => ({
    title,
    names,
    chosen,
    choose(index: number) {
      marks[mark] = index
    },
  })

  async function load() {
    const isFirst = choices.classes.length === 0
    try {
      choices.classes = (await newest(getClassAndSubject())).data
    } catch (failure) {
      return console.debug('The classes to choose from did not come', reasonOf(failure))
    }
    const own = root.user?.classDft?.globalSessionId
    const place = choices.classes.findIndex(({ globalSessionId }) => globalSessionId === own)
    if (isFirst && place > 0) marks.class = place
  }

  return reactive({
    load,
    sections: computed(() =>
      [
        section(
          '状态',
          'status',
          marks.status,
          STATUSES.map(({ title }) => title),
        ),
        section(
          '班级',
          'class',
          marks.class,
          choices.classes.map(({ className }) => className),
        ),
        section(
          '学科',
          'subject',
          subject.value,
          subjects.value.map(({ title }) => title),
        ),
      ].filter(({ names }) => names.length > 0),
    ),
    marked: (): TaskFilter => ({
      statusIds: STATUSES[marks.status].id,
      sessionIds: choices.classes[marks.class]?.globalSessionId,
      subjectIds: subjects.value[subject.value]?.id,
    }),
  })
}
