import { reactive } from 'vue'
import {
  type Course,
  type Curriculum,
  getPlayListSubjectService,
  type WorkbookChoice,
} from '@/common-components/homework/playListSubjectService'
import { oneAtATime } from '@/core/doubleTap'
import { reasonOf } from '@/core/http'
import { globalNavigator } from '@/core/navigator'
import { usePage } from '@/core/page'
import { CourseAsOldService } from './services'
import type { UnitPage } from './unitController'
import { isWhole, storeChoice, storedChoice } from './workbookChoice'

/** From this number on the tabs stand in an order of their own. */
const MANY_TABS = 4

const inTabOrder = (workbooks: Curriculum[]) =>
  workbooks.length < MANY_TABS
    ? workbooks
    : [...workbooks].sort((one, other) => one.displayOrder - other.displayOrder)

/** The workbooks of a class, and the courses of the one that the pupil looks at. */
export function playListController() {
  const page = usePage()
  const [newest, newestRefresh] = [page.latest(), page.latest()]
  /** What to do again after a failure. */
  let lastLoad = start

  const events = reactive({
    /** What the pupil has confirmed: every request goes by it. */
    lastObj: storedChoice(),
    /** The drawer is open. */
    isChoosing: false,
    preserve,

    /** The workbooks, in the order of their tabs. */
    listNames: [] as Curriculum[],
    curriculumId: 0,
    unitdetails: [] as Course[],
    loadingFlag: false,
    failed: false,
    retry: () => load(lastLoad),
    changeTab: (curriculumId: number) => load(() => loadCourses(curriculumId)),
    toDetail: oneAtATime(toDetail),
  })

  /** Covers the list meanwhile. A newer load takes the screen over: this one then never comes to its end. */
  async function load(action: () => Promise<void>) {
    lastLoad = action
    Object.assign(events, { loadingFlag: true, failed: false })
    try {
      await action()
    } catch (failure) {
      console.debug('The workbooks did not load', reasonOf(failure))
      events.failed = true
    }
    events.loadingFlag = false
  }

  function choose(choice: WorkbookChoice) {
    events.lastObj = choice
    storeChoice(choice)
  }

  async function start() {
    if (!isWhole(events.lastObj)) {
      const { data } = await newest(getPlayListSubjectService.getDefaultOption())
      if (!isWhole(data)) return
      choose(data)
    }
    await loadWorkbooks()
  }

  async function loadWorkbooks() {
    events.listNames = []
    const { data } = await newest(getPlayListSubjectService.getCurriculums(events.lastObj))
    events.listNames = inTabOrder(data || [])
    if (events.listNames.length) await loadCourses(events.listNames[0].curriculumId)
  }

  async function loadCourses(curriculumId: number) {
    events.curriculumId = curriculumId
    const { data } = await newest(getPlayListSubjectService.getCourses(events.lastObj, curriculumId))
    events.unitdetails = data || []
  }

  /** After a test: the old scores stay in sight until the new ones are there. */
  async function refresh() {
    const { lastObj, curriculumId } = events
    if (!curriculumId) return
    try {
      const { data } = await newestRefresh(getPlayListSubjectService.getCourses(lastObj, curriculumId))
      if (curriculumId === events.curriculumId) events.unitdetails = data || []
    } catch (failure) {
      console.debug('The courses keep their old scores', reasonOf(failure))
    }
  }

  function preserve(choice: WorkbookChoice) {
    events.isChoosing = false
    choose(choice)
    load(loadWorkbooks)
    getPlayListSubjectService
      .setDefaultOption(choice)
      .catch(failure => console.debug('The choice stays on this device', reasonOf(failure)))
  }

  async function toDetail({ courseId, courseTitle, averagePercentScore, isNewCourse }: Course) {
    const { curriculumId, lastObj } = events
    const { subjectId, globalSessionId: sessionId } = lastObj
    if (isNewCourse) {
      CourseAsOldService.setCourseAsOld({ curriculumId, sessionId }).catch(failure =>
        console.debug('The course stays new', reasonOf(failure)),
      )
    }
    const data: UnitPage = { courseTitle, averagePercentScore, courseId, curriculumId, subjectId, sessionId }
    await globalNavigator.pushPage('pages/playList/unit', { data })
  }

  page.on('unitRefresh', refresh)
  load(start)
  return events
}
