import { reactive } from 'vue'
import { withTextTwins } from '@/common-components/homework/taskRecords'
import { oneAtATime } from '@/core/doubleTap'
import { globalNavigator } from '@/core/navigator'
import { tellFailure } from '@/core/notices'
import { usePage } from '@/core/page'
import { type ModuleItem, UNLIMITED, usePlayerOpener } from './modules'
import { type Attempt, getAttemptDetailService } from './services'

/** Milliseconds, long enough to read the alert. */
const CLOSE_AFTER = 2000

/** Every finished attempt at a module, and the way to the next one. */
export function historyScoreController() {
  const page = usePage<ModuleItem & { viewMode?: number }>()
  const { allowedAttempts, attemptsLeft, viewMode = 0 } = page.data
  /** The data for the pages that open from here, updated by the newest attempt. */
  let item: ModuleItem = page.data
  const openPlayer = usePlayerOpener(page.replaceBy)

  const events = reactive({
    /** On a wide screen the content needs no title. */
    title: window.innerWidth < 1024 ? '历史成绩' : '',
    moduleTitle: page.data.title,
    isUnlimited: allowedAttempts === UNLIMITED,
    attemptsLeft,
    viewMode,
    /** The newest attempt, and those before it. */
    newest: null as Attempt | null,
    others: [] as Attempt[],
    max: 0,
    toReport: oneAtATime((attemptNo: number) =>
      globalNavigator.pushPage('pages/templates/taskReport', { data: { ...item, attemptNo } }),
    ),
    /** The player is loading for the next attempt. */
    isOpening: false,
    answerAgain: oneAtATime(answerAgain),
  })

  async function load() {
    const { data } = await page.latest()(getAttemptDetailService.getAttemptDetail(item))
    const [newest, ...others] = data.map(withTextTwins)
    item = {
      ...item,
      courseId: newest.CourseId,
      moduleId: newest.ModuleId,
      assessmentId: newest.AssessmentId,
      courseSessionId: newest.CourseSessionId,
    }
    events.max = Math.max(...data.map(({ PerscentScore }) => PerscentScore))
    events.others = others
    events.newest = newest
  }

  async function answerAgain() {
    events.isOpening = true
    await openPlayer({ ...item, attemptNo: (events.newest?.AttemptNo ?? 0) + 1 })
    events.isOpening = false
  }

  load().catch(failure => {
    tellFailure(failure, '连接出错了，将会自动回到上一步')
    page.after(CLOSE_AFTER, page.close)
  })
  return events
}
