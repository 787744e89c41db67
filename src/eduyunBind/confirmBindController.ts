import { reactive } from 'vue'
import { root, type User } from '@/core/appState'
import { eduyunBindService, tokenOf } from '@/core/eduyunBindService'
import { globalNavigator } from '@/core/navigator'
import { showAlert } from '@/core/notices'
import { usePage } from '@/core/page'
import { rememberedLoginOf } from '@/core/session'
import { eduyunUser, enterHome } from './eduyunUser'

/** Ties the account of the education cloud to that of the pupil who is signed in. */
export function eduyunConfirmBindController() {
  /** From the page that has just asked for them. */
  const page = usePage<{ username: string; password: string } | undefined>()
  const whileHere = page.latest()
  const user = root.user as User

  const events = reactive({
    eduyun: eduyunUser(),
    user,
    busy: false,

    async handClick() {
      if (events.busy) return
      events.busy = true
      await bind()
      events.busy = false
    },

    /** Without a page below, only the login is left. */
    back() {
      if (globalNavigator.pages.length > 1) page.close()
      else globalNavigator.resetToPage('pages/login')
    },
  })

  async function bind() {
    const login = page.data ?? (await rememberedLoginOf(user))
    if (!login?.password) return globalNavigator.pushPage('pages/eduyunBind/eduyunLogin')
    try {
      const token = tokenOf(await whileHere(eduyunBindService.eduyunUsersBinding(events.eduyun, login)))
      showAlert('提示', '绑定成功')
      enterHome(token)
    } catch {
      showAlert('提示', '用户绑定失败')
    }
  }

  return events
}
