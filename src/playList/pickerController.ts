import { reactive } from 'vue'
import {
  type ClassSubjects,
  getPlayListSubjectService,
  type Textbook,
  type WorkbookChoice,
} from '@/common-components/homework/playListSubjectService'
import { root } from '@/core/appState'
import { reasonOf } from '@/core/http'
import { showAlert } from '@/core/notices'
import { usePage } from '@/core/page'
import { isWhole, MEMBERS, type Member, NOTHING } from './workbookChoice'

const CHINESE = 3

const MISSING = {
  globalSessionId: '请选择班级!',
  subjectId: '请选择学科!',
  textbookId: '请选择课本!',
}

const NO_BOOKS = Promise.resolve({ data: [] as Textbook[] })

/** Lets the pupil choose class, subject and textbook. Nothing of it counts before it is confirmed. */
export function pickerController(confirmed: WorkbookChoice, confirm: (choice: WorkbookChoice) => void) {
  const page = usePage()
  const newestBooks = page.latest()

  const events = reactive({
    lastObj: isWhole(confirmed)
      ? confirmed
      : { ...NOTHING, globalSessionId: root.user?.classList[0]?.globalSessionId ?? 0 },
    classArr: [] as ClassSubjects[],
    bookArr: [] as Textbook[],
    failed: false,
    getSelecteData: () => attempt(loadClasses),
    changeAttr,
    preserve,
    /** What there is to choose now, section by section. */
    get sections() {
      const { classArr, bookArr, lastObj } = this
      const ofClass = classArr.find(({ globalSessionId }) => globalSessionId === lastObj.globalSessionId)
      // Chinese has no workbooks.
      const subjects = ofClass?.subjectList.filter(({ subjectId }) => subjectId !== CHINESE) ?? []
      const section = (title: string, member: Member, ids: number[], names: string[]) => ({
        title,
        names,
        chosen: ids.indexOf(lastObj[member]),
        choose: (index: number) => changeAttr(member, ids[index]),
      })
      return [
        section(
          '班级',
          'globalSessionId',
          classArr.map(({ globalSessionId }) => globalSessionId),
          classArr.map(({ className }) => className),
        ),
        section(
          '学科',
          'subjectId',
          subjects.map(({ subjectId }) => subjectId),
          subjects.map(({ subjectTitle }) => subjectTitle),
        ),
        section(
          '课本',
          'textbookId',
          bookArr.map(({ textbookId }) => textbookId),
          bookArr.map(({ textbookTitle }) => textbookTitle),
        ),
      ]
    },
  })

  async function attempt(load: () => Promise<void>) {
    events.failed = false
    try {
      await load()
    } catch (failure) {
      console.debug('There is nothing to choose from', reasonOf(failure))
      events.failed = true
    }
  }

  async function loadClasses() {
    const { data } = await page.latest()(getPlayListSubjectService.getClassAndSubject())
    events.classArr = data || []
    await loadBooks()
  }

  async function loadBooks() {
    const { subjectId } = events.lastObj
    events.bookArr = []
    // Also asked without a subject: from then on an answer for the one before counts no longer.
    const { data } = await newestBooks(
      subjectId ? getPlayListSubjectService.getBookOfSubject(events.lastObj) : NO_BOOKS,
    )
    events.bookArr = data || []
    if (subjectId && !events.bookArr.length) showAlert('提示', '您选择的班级和学科下没有课本!')
  }

  /** A choice takes back those that hang on it. */
  function changeAttr(member: Member, id: number) {
    if (events.lastObj[member] === id) return
    const kept = MEMBERS.slice(0, MEMBERS.indexOf(member)).map(each => [each, events.lastObj[each]])
    events.lastObj = { ...NOTHING, ...Object.fromEntries(kept), [member]: id }
    if (member !== 'textbookId') attempt(loadBooks)
  }

  function preserve() {
    const choice = events.lastObj
    if (isWhole(choice)) return confirm(choice)
    showAlert('提示', MISSING[MEMBERS.find(member => !choice[member]) as Member])
  }

  events.getSelecteData()
  return events
}
