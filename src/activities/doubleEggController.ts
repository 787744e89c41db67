import { reactive } from 'vue'
import { hasClass } from '@/common-components/hasClass'
import { reasonOf } from '@/core/http'
import { globalNavigator } from '@/core/navigator'
import { tellFailure } from '@/core/notices'
import { usePage } from '@/core/page'
import { type ClassRow, doubleEggService, type PupilRow } from './doubleEggService'
import { type TablePages, tablePages } from './tablePages'

const TABLEPAGE = 10

/** Classes win a Christmas tree with their exercises, pupils a bag of presents. */
export function doubleEggController() {
  const page = usePage()
  const newest = page.latest()

  async function loadAwards() {
    const lists = Promise.all([
      doubleEggService.getSessionAchievement(),
      doubleEggService.getPersonalAchievement(),
    ])
    try {
      const [classes, pupils] = await newest(lists)
      if (!classes.length || !pupils.length) return
      events.awards = { classes: tablePages(classes, TABLEPAGE), pupils: tablePages(pupils, TABLEPAGE) }
    } catch (failure) {
      console.debug('The awards are not there', reasonOf(failure))
    }
  }

  async function load() {
    Object.assign(events, { loadingFlag: true, failed: false })
    try {
      const { data } = await newest(doubleEggService.getActivityStage())
      if (!data) throw new Error('The file is empty')
      events.isRunning = data.stage === 1
      if (!events.isRunning) loadAwards()
    } catch (failure) {
      console.debug('Nobody knows how far the activity is', reasonOf(failure))
      events.failed = true
      tellFailure(failure, '网络异常')
    }
    events.loadingFlag = false
  }

  const events = reactive({
    loadingFlag: true,
    failed: false,
    isRunning: false,
    /** Null until both lists are published. */
    awards: null as { classes: TablePages<ClassRow>; pupils: TablePages<PupilRow> } | null,
    load,
    startChallenges: () => hasClass() && globalNavigator.pushPage('pages/homeWork/app/task'),
    goClassList: () => globalNavigator.pushPage('pages/doubleEgg/classList'),
  })
  load()
  return events
}
