import { computed, reactive } from 'vue'
import { answerLaunches } from '@/common-components/answerLaunches'
import { taskWorker } from '@/common-components/taskWorker'
import { root } from '@/core/appState'
import { isRefusal } from '@/core/http'
import { userServicezz } from '@/core/loginService'
import { logout } from '@/core/logout'
import { usePage } from '@/core/page'
import { mayEnter } from '@/core/session'
import { checkForUpdate, keepChecking } from '@/core/update/updateCheck'
import { dropData, reportWithAddress } from '@/core/usage'
import { loadHostedVideo } from '@/platform/hostedVideo'

/** Says who is signed in. Whoever opens home without a user record leaves the fetching to it. */
export function homeController() {
  const page = usePage<{ channel?: 'noLogin' } | undefined>()
  const newest = page.latest()

  const events = reactive({
    user: computed(() => root.user),
    classes: computed(() =>
      (root.user?.classList ?? []).map(({ school, grade, className }) => `${school} ${grade}级${className}`),
    ),
    failed: false,
    leaving: false,
    fetchUser,
    async logout() {
      if (events.leaving) return
      events.leaving = true
      await logout()
      events.leaving = false
    },
  })

  function reportUser() {
    const { ubuserId, username } = root.user ?? {}
    Object.assign(dropData, {
      userid: ubuserId,
      username: username || localStorage.getItem('username') || '',
      success: 1,
    })
    reportWithAddress(dropData)
  }

  async function fetchUser() {
    events.failed = false
    try {
      const { data } = await newest(userServicezz.getUser())
      if (!mayEnter(data)) return signIn()
      root.user = data
      reportUser()
    } catch (failure) {
      if (isRefusal(failure)) signIn()
      else events.failed = true
    }
  }

  async function signIn() {
    events.failed = !(await page.replaceBy('pages/login'))
  }

  taskWorker.link()
  answerLaunches(page)
  if (!root.user) fetchUser()
  else if (page.data?.channel === 'noLogin') {
    dropData.fullname = root.user.fullName
    reportUser()
  }

  loadHostedVideo().catch(error => console.warn('no hosted video yet', error))
  keepChecking(page, checkForUpdate)
  return events
}
