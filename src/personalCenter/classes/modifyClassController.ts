import { computed, reactive } from 'vue'
import { classTitle, shorten } from '@/common-components/filters'
import { useAnswer } from '@/common-components/useAnswer'
import { userInformationService } from '@/common-components/userInformationService'
import type { ClassRecord } from '@/core/appState'
import { broadcast } from '@/core/broadcast'
import { oneAtATime } from '@/core/doubleTap'
import { usePage } from '@/core/page'
import { isDefault, makeDefault } from './defaultClass'

/** Who is in a class, and whether its homework shows first. */
export function modifyClassController() {
  const page = usePage<{ item: ClassRecord }>()
  const classItem = page.data.item

  return reactive({
    title: shorten(classTitle(classItem), 8),
    classmates: useAnswer(async () => {
      const { data } = await userInformationService.getClassStudents(classItem.globalSessionId)
      return data.rows
    }),
    isDefault: computed(() => isDefault(classItem)),

    setDefault: oneAtATime(async () => {
      page.close()
      if (await makeDefault(classItem)) broadcast('currentItem', { channel: 'setDefaultClass' })
    }),
  })
}
