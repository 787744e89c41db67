import { reactive, watch } from 'vue'
import { type GuideStep, showGuides } from '@/common-components/guides/guides'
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

/** From this number on the tabs are sorted by `displayOrder`. */
const MANY_TABS = 4

const GUIDE: GuideStep = { flag: 'playList', target: 'filter', text: '点这里，换班级和课本' }

const inTabOrder = (workbooks: Curriculum[]) =>
  workbooks.length < MANY_TABS
    ? workbooks
    : [...workbooks].sort((one, other) => one.displayOrder - other.displayOrder)

/** The workbooks of a class, and the courses of the one that the pupil looks at. */
export function playListController() {
  const page = usePage()
  const [newest, newestRefresh] = [page.latest(), page.latest()]
  /** What "重试" loads again after a failure. */
  let lastLoad = start
  /** The new scores after a test did not load. */
  let isOutdated = false

  const events = reactive({
    /** What the pupil has confirmed; every request uses it. */
    choice: storedChoice(),
    /** The drawer is open. */
    isChoosing: false,
    confirm,

    /** The workbooks, in the order of their tabs. */
    workbooks: [] as Curriculum[],
    curriculumId: 0,
    courses: [] as Course[],
    loadingFlag: false,
    failed: false,
    retry: () => load(lastLoad),
    changeTab: (curriculumId: number) => load(() => loadCourses(curriculumId)),
    toDetail: oneAtATime(toDetail),
  })

  /** Shows the spinner meanwhile. When a newer load starts, this one never resolves, and leaves the spinner alone. */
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
    events.choice = choice
    storeChoice(choice)
  }

  async function start() {
    if (!isWhole(events.choice)) {
      const { data } = await newest(getPlayListSubjectService.getDefaultOption())
      if (!isWhole(data)) return
      choose(data)
    }
    await loadWorkbooks()
  }

  async function loadWorkbooks() {
    events.workbooks = []
    const { data } = await newest(getPlayListSubjectService.getCurriculums(events.choice))
    events.workbooks = inTabOrder(data)
    if (events.workbooks.length) await loadCourses(events.workbooks[0].curriculumId)
  }

  async function loadCourses(curriculumId: number) {
    events.curriculumId = curriculumId
    const { data } = await newest(getPlayListSubjectService.getCourses(events.choice, curriculumId))
    events.courses = data
  }

  /** After a test: the old scores stay in sight until the new ones are there. */
  async function refresh() {
    const { choice, curriculumId } = events
    if (!curriculumId) return
    isOutdated = false
    try {
      const { data } = await newestRefresh(getPlayListSubjectService.getCourses(choice, curriculumId))
      if (curriculumId === events.curriculumId) events.courses = data
    } catch (failure) {
      console.debug('The courses keep their old scores', reasonOf(failure))
      isOutdated = true
    }
  }

  function confirm(choice: WorkbookChoice) {
    events.isChoosing = false
    choose(choice)
    load(loadWorkbooks)
    getPlayListSubjectService
      .setDefaultOption(choice)
      .catch(failure => console.debug('The choice stays on this device', reasonOf(failure)))
  }

  /** With one course of a workbook all its others count as seen. */
  function markAsSeen(curriculumId: number) {
    const { globalSessionId: sessionId } = events.choice
    for (const course of events.courses) course.isNewCourse = false
    for (const workbook of events.workbooks) {
      if (workbook.curriculumId === curriculumId) workbook.hasNewCourse = false
    }
    CourseAsOldService.setCourseAsOld({ curriculumId, sessionId }).catch(failure =>
      console.debug('The course stays new', reasonOf(failure)),
    )
  }

  async function toDetail({ courseId, courseTitle, averagePercentScore, isNewCourse }: Course) {
    const { curriculumId, choice } = events
    const { subjectId, globalSessionId: sessionId } = choice
    if (isNewCourse) markAsSeen(curriculumId)
    const course = { courseId, courseTitle, averagePercentScore: averagePercentScore ?? null }
    const data: UnitPage = { ...course, curriculumId, subjectId, sessionId }
    await globalNavigator.pushPage('pages/playList/unit', { data })
  }

  page.on('unitRefresh', refresh)
  watch(page.isTop, isTop => isTop && isOutdated && refresh())
  load(start)
  showGuides(GUIDE)
  return events
}
