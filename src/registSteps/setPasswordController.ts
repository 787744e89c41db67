import { computed, reactive } from 'vue'
import { pageNotices } from '@/common-components/dialogs/pageNotices'
import { globalNavigator } from '@/core/navigator'
import { usePage } from '@/core/page'
import { obeysPasswordRule } from './passwordRule'

/** What ends a registration that has got beyond the phone number. */
export const leaveQuestion = (notices: ReturnType<typeof pageNotices>) =>
  notices.ask('返回后注册将中断，回到登录界面，请确认是否返回', [
    { label: '否' },
    { label: '是', press: () => globalNavigator.resetToPage('pages/login') },
  ])

/** Step 3 of the registration: a password, which goes no further than the next page. */
export function setPasswordController() {
  const page = usePage<{ cellNumber: string }>()
  const notices = pageNotices(page)

  const events = reactive({
    notices,
    password: '',
    nextStepBtn: computed((): boolean => !obeysPasswordRule(events.password)),

    nextStep() {
      if (events.nextStepBtn) return
      const data = { password: events.password, cellNumber: page.data.cellNumber }
      globalNavigator.pushPage('pages/registSteps/improvePerInformation', { data })
    },

    backPage: () => leaveQuestion(notices),
  })
  return events
}
