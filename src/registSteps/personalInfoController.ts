import { computed, reactive } from 'vue'
import { changeAvatar } from '@/common-components/avatar'
import { resourceIdFilter } from '@/common-components/filters/pictures'
import { root, type User } from '@/core/appState'
import { globalNavigator } from '@/core/navigator'
import { showAlert } from '@/core/notices'
import { usePage } from '@/core/page'
import { isEmpty } from '@/core/util'

/** What the gate and the pages behind it hand on: nobody counts as signed in before all of them are passed. */
export interface GateData {
  /** Of the login that led here. */
  oldPassword: string
  user: User
}

/** Opens home for a pupil who has passed, or put off, all that the gate asks for. */
export function enterHome(user: User | undefined) {
  root.user = user ?? null
  return globalNavigator.resetToPage('pages/home')
}

/** Stands between the login and home while a phone number is missing, or a first password has to go. */
export function personalInfoController() {
  const page = usePage<Pick<GateData, 'oldPassword'>>()
  const { oldPassword } = page.data

  const events = reactive({
    userInfo: root.user as User,
    picture: computed((): string => resourceIdFilter(events.userInfo.profileImagePath)),
    choosesPhoto: false,

    sure() {
      const user = events.userInfo
      const data: GateData = { oldPassword, user }
      if (isEmpty(user.cellNumber)) {
        return globalNavigator.pushPage('pages/bindPhone', { data: { channel: 'personalInfoPage', ...data } })
      }
      if (user.changePasswordOnLogon) {
        return globalNavigator.pushPage('pages/personalCenter/reModifyPwd', { data })
      }
      return enterHome(user)
    },

    async changePhoto(source: 'camera' | 'album') {
      events.choosesPhoto = false
      try {
        const user = await changeAvatar({ source, quality: 30, width: 200, height: 200, allowEdit: true })
        if (user) events.userInfo = user
      } catch {
        showAlert('提示', '图片上传失败')
      }
    },
  })

  root.user = null
  return events
}
