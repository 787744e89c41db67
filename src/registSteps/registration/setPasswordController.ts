import { computed, reactive } from 'vue'
import { pageNotices } from '@/common-components/dialogs/pageNotices'
import { globalNavigator } from '@/core/navigator'
import { usePage } from '@/core/page'
import { obeysPasswordRule } from '../passwordRule'
import { leaveQuestion } from './leaveQuestion'

/** Step 3 of the registration: a password, which goes no further than the next page. */
export function setPasswordController() {
  const page = usePage<{ cellNumber: string }>()
  const notices = pageNotices(page)

  const events = reactive({
    notices,
    password: '',
    isIncomplete: computed((): boolean => !obeysPasswordRule(events.password)),

    nextStep() {
      if (events.isIncomplete) return
      const data = { password: events.password, cellNumber: page.data.cellNumber }
      globalNavigator.pushPage('pages/registSteps/improvePerInformation', { data })
    },

    backPage: () => leaveQuestion(notices),
  })
  return events
}
