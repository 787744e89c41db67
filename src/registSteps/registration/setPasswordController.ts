import { computed, reactive } from 'vue'
import { globalNavigator } from '@/core/navigator'
import { usePage } from '@/core/page'
import { obeysPasswordRule } from '../passwordRule'
import { askToLeave } from './askToLeave'

/** Step 3 of the registration: a password, which goes no further than the next page. */
export function setPasswordController() {
  const page = usePage<{ cellNumber: string }>()

  const events = reactive({
    password: '',
    isIncomplete: computed((): boolean => !obeysPasswordRule(events.password)),

    nextStep() {
      if (events.isIncomplete) return
      const data = { password: events.password, cellNumber: page.data.cellNumber }
      globalNavigator.pushPage('pages/registSteps/improvePerInformation', { data })
    },

    backPage: askToLeave,
  })
  return events
}
