import { hasClass } from '@/common-components/hasClass'
import { rootConfig, urlOf } from '@/core/config'
import { globalNavigator } from '@/core/navigator'
import { tellFailure } from '@/core/notices'
import { openApp } from '@/platform/appLauncher'
import { openInSystem } from '@/platform/browser'

const MODULES = {
  homework: 'pages/homeWork/app/task',
  errorbook: 'pages/errorBook/app/errorBookNavigation',
  microvideo: 'pages/microVideo/app/microVideo',
}

/** The buttons of the entries row, from left to right. */
export const ENTRIES = [
  { name: 'vrl', label: '视听说' },
  { name: 'homework', label: '作业中心' },
  { name: 'errorbook', label: '错题本' },
  { name: 'microvideo', label: '微课堂' },
  { name: 'achievement', label: '我的成就' },
] as const

type Entry = (typeof ENTRIES)[number]['name']

/** Opens our other app, or its download page when it isn't installed. */
async function startCompanion() {
  const { companionApp } = rootConfig
  if (await openApp(companionApp)) return
  openInSystem(urlOf('vrlBasePath', `/static_res/pages/${companionApp.downloadFolder}/index.html`))
}

export function enterModule(entry: Entry) {
  if (entry === 'achievement') return globalNavigator.pushPage('pages/personalCenter/app/zoneAchievement')
  if (!hasClass()) return
  if (entry !== 'vrl') return globalNavigator.pushPage(MODULES[entry])
  startCompanion().catch(error => tellFailure(error, '视听说没有打开，请再试一次'))
}
