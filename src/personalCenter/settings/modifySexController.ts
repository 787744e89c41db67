import { computed, reactive } from 'vue'
import { userInformationService } from '@/common-components/userInformationService'
import { root } from '@/core/appState'
import { usePage } from '@/core/page'
import type { GENDERS } from './genders'
import { change } from './personalData'

/** Milliseconds until the page closes, so that the pupil sees the new mark. */
const SEEN = 300

export function modifySexController() {
  const page = usePage()
  let isChosen = false

  return reactive({
    gender: computed(() => root.user?.gender),

    choose({ code, name }: (typeof GENDERS)[number]) {
      if (isChosen) return
      isChosen = true
      change(
        'gender',
        code,
        () => userInformationService.gender({ gender: name }),
        '性别没有保存成功，请稍后再试',
      )
      page.after(SEEN, page.close)
    },
  })
}
