import { reactive } from 'vue'
import { type CountedTarget, shareAndCount, sharedPage } from '@/common-components/dialogs/sharing'
import { root } from '@/core/appState'
import { urlOf } from '@/core/config'
import { device } from '@/platform/device'

const FOLDER = '/static_res/pages/StaticPages/motherDay'

/** Height of the toolbar that the web page expects above it. */
const TOOLBAR = { Android: 44, iOS: 64, web: 0 }

const invitation = () => ({
  ...sharedPage('邀您参加Tolvane网母亲节活动', '奖品丰厚，大家快来参加吧', ''),
  url: urlOf('qdPath', `${FOLDER}/index_share.html`),
})

/** Shows the web page of the activity, to which pupils invite their friends. */
export function motherDayController() {
  const events = reactive({
    h5Url: urlOf('qdPath', `${FOLDER}/index.html`, {
      userId: root.user?.ubuserId,
      viewportHeight: innerHeight - TOOLBAR[device.platform],
    }),
    isSharing: false,
    goShare() {
      events.isSharing = true
    },
    hideShareDialog() {
      events.isSharing = false
    },
    share(target: CountedTarget) {
      events.hideShareDialog()
      shareAndCount(target, invitation(), 'MOTHERS_DAY_ACTIVITY_DETAIL')
    },
  })
  return events
}
