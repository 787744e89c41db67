import { reactive } from 'vue'
import { defaultClassOf, userInfomationService } from '@/common-components/userInfomationService'
import { type ClassRecord, root } from '@/core/appState'
import { oneAtATime } from '@/core/doubleTap'
import { reasonOf } from '@/core/http'
import { showAlert } from '@/core/notices'
import type { usePage } from '@/core/page'
import type { OverlayRow } from './overlays'

/**
 * Finds out whose homework shows first. `settled` runs each time when that is known; until a pupil of
 * several classes has chosen, and without an answer, it is the first class.
 */
export function defaultClass(
  { latest }: Pick<ReturnType<typeof usePage>, 'latest'>,
  overlays: OverlayRow,
  settled: () => void,
) {
  const newest = latest()
  const events = reactive({
    defaultClassName: null as ClassRecord | null,
    getDefaultClass,
    chooseDefaultClass: oneAtATime(chooseDefaultClass),
    leave: () => overlays.close('classChoice'),
  })

  async function getDefaultClass() {
    const classes = root.user?.classList ?? []
    const isOnly = classes.length === 1
    if (isOnly) settled()
    try {
      const { data: stored } = await newest(userInfomationService.getDefaultClass())
      const own = classes.find(({ globalSessionId }) => globalSessionId === stored?.globalSessionId)
      if (own && root.user) {
        const said = Object.fromEntries(Object.entries(stored ?? {}).filter(([, value]) => value))
        root.user.classDft = { ...defaultClassOf(own), ...said }
      } else if (isOnly) chooseDefaultClass(classes[0])
      else overlays.open('classChoice')
    } catch (failure) {
      console.debug('no default class', reasonOf(failure))
    }
    if (!isOnly) settled()
  }

  async function chooseDefaultClass(chosen: ClassRecord | null) {
    if (!chosen || !root.user) return showAlert('提示', '请选择默认班级！')
    root.user.classDft = defaultClassOf(chosen)
    try {
      await userInfomationService.setDefaultClass(root.user.classDft)
    } catch (failure) {
      return console.debug('The default class was not stored', reasonOf(failure))
    }
    overlays.close('classChoice')
    settled()
  }

  return events
}
