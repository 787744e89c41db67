/*
 * Shows the pupil's data after the login and decides what is still to be done before home. The
 * user is taken over from `root.user`, which is then cleared, and lives on in `events.userInfo`
 * until `passGate` puts it back. `sure` hands it to the next page together with the old password.
 */
import { computed, reactive } from 'vue'
import { resourceIdFilter } from '@/common-components/filters/pictures'
import { changeAvatar } from '@/common-components/photos/avatar'
import { takingPhotos } from '@/common-components/photos/takingPhotos'
import { root, type User } from '@/core/appState'
import { globalNavigator } from '@/core/navigator'
import { usePage } from '@/core/page'
import { isEmpty } from '@/core/util'
import { type GateData, passGate } from './gate'

const PORTRAIT = { quality: 30, width: 200, height: 200, allowEdit: true }

/** Opens between login and home while a phone number is missing, or the first password has to be changed. */
export function personalInfoController() {
  const page = usePage<Pick<GateData, 'oldPassword'>>()
  const { oldPassword } = page.data
  const photos = takingPhotos({ camera: PORTRAIT, album: PORTRAIT })

  const events = reactive({
    userInfo: root.user as User,
    picture: computed((): string => resourceIdFilter(events.userInfo.profileImagePath)),
    photos,

    sure() {
      const user = events.userInfo
      const data: GateData = { oldPassword, user }
      // The number comes first: the binding page itself leads on to the password page if that is
      // needed too.
      if (isEmpty(user.cellNumber)) {
        return globalNavigator.pushPage('pages/bindPhone', { data: { channel: 'personalInfoPage', ...data } })
      }
      if (user.changePasswordOnLogon) {
        return globalNavigator.pushPage('pages/personalCenter/reModifyPwd', { data })
      }
      return passGate(user)
    },

    async changePhoto() {
      const user = await changeAvatar(photos)
      if (user) events.userInfo = user
    },
  })

  // Must follow the creation of `events`, which reads the user from here.
  root.user = null
  return events
}
