import { reactive } from 'vue'
import { defaultClassOf, userInformationService } from '@/common-components/userInformationService'
import { type ClassRecord, root } from '@/core/appState'
import { oneAtATime } from '@/core/doubleTap'
import { reasonOf } from '@/core/http'
import { showAlert, tellFailure } from '@/core/notices'
import type { PageLife } from '@/core/page'
import type { OverlayRow } from './overlays'

/**
 * Finds the default class, whose homework shows first, and calls `settled` each time it is known. Until a pupil of
 * several classes has chosen, and when the server doesn't answer, it is the first class.
 */
export function classChoice({ latest }: PageLife, overlays: OverlayRow, settled: () => void) {
  const newest = latest()
  const events = reactive({
    marked: null as ClassRecord | null,
    /** The default class did not load. Pull-to-refresh retries, and so does coming back to the page. */
    failed: false,
    settle,
    choose: oneAtATime(choose),
    leave: () => overlays.close('classChoice'),
  })

  async function settle() {
    const classes = root.user?.classList ?? []
    const isOnly = classes.length === 1
    events.failed = false
    if (isOnly) settled()
    try {
      const { data: stored } = await newest(userInformationService.getDefaultClass())
      const own = classes.find(({ globalSessionId }) => globalSessionId === stored?.globalSessionId)
      if (own && root.user) {
        const said = Object.fromEntries(Object.entries(stored ?? {}).filter(([, value]) => value))
        root.user.classDft = { ...defaultClassOf(own), ...said }
      } else if (isOnly) await store(classes[0])
      else overlays.open('classChoice')
    } catch (failure) {
      console.debug('no default class', reasonOf(failure))
      events.failed = true
    }
    if (!isOnly) settled()
  }

  async function store(chosen: ClassRecord) {
    const record = defaultClassOf(chosen)
    if (root.user) root.user.classDft = record
    await userInformationService.setDefaultClass(record)
  }

  async function choose(chosen: ClassRecord | null) {
    if (!chosen) return showAlert('提示', '请选择默认班级！')
    try {
      await store(chosen)
    } catch (failure) {
      return tellFailure(failure, '默认班级没有保存，请再试一次')
    }
    overlays.close('classChoice')
    settled()
  }

  return events
}
