import { computed, reactive } from 'vue'
import { nameOfClass } from '@/common-components/classCode'
import { resourceImgCdnFilter } from '@/common-components/filters'
import { root } from '@/core/appState'
import { oneAtATime } from '@/core/doubleTap'
import { logout } from '@/core/logout'

/** Says who is signed in, and lets the pupil sign out. */
export function myZoneController() {
  return reactive({
    user: computed(() => root.user),
    portrait: computed(() => {
      const path = root.user?.profileImagePath
      return path ? resourceImgCdnFilter(path, 'headPortrait') : 'images/default_head_icon.svg'
    }),
    classes: computed(() => (root.user?.classList ?? []).map(nameOfClass)),
    logout: oneAtATime(logout),
  })
}
