import { reactive } from 'vue'
import { root, type User } from '@/core/appState'
import { eduyunBindService, tokenOf } from '@/core/eduyunBindService'
import { globalNavigator } from '@/core/navigator'
import { showAlert, tellFailure } from '@/core/notices'
import { usePage } from '@/core/page'
import { enterAs } from '@/core/pupil'
import { rememberedLoginOf } from '@/core/session'
import { eduyunUser } from './eduyunUser'

/** From the page that has just asked for the password. */
export interface BindingData {
  login: { username: string; password: string }
  user: User
  /** The pupil has already confirmed this account. */
  isConfirmed: boolean
}

/** Ties the account of the education cloud to that of a pupil: who is signed in, or has just proved to own one. */
export function eduyunConfirmBindController() {
  const page = usePage<BindingData | undefined>()
  const whileHere = page.latest()
  const user = page.data?.user ?? (root.user as User)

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

    /** Opens home or the login when there is no page below. */
    back() {
      if (globalNavigator.pages.length > 1) page.close()
      else globalNavigator.resetToPage(root.user ? 'pages/home' : 'pages/login')
    },
  })

  async function bind() {
    const login = page.data?.login ?? (await rememberedLoginOf(user))
    if (!login?.password) {
      showAlert('提示', '请输入这个账号的密码，登录后会自动绑定')
      return globalNavigator.pushPage('pages/eduyunBind/eduyunLogin', { data: { confirmed: user } })
    }
    try {
      const token = tokenOf(await whileHere(eduyunBindService.eduyunUsersBinding(events.eduyun, login)))
      showAlert('提示', '绑定成功')
      await enterAs(token, user)
    } catch (failure) {
      tellFailure(failure, '用户绑定失败')
    }
  }

  if (page.data?.isConfirmed) events.handClick()
  return events
}
