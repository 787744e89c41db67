import { computed, reactive } from 'vue'
import { classTitle, shorten } from '@/common-components/filters'
import { type ClassRecord, root } from '@/core/appState'
import { userService } from '@/core/loginService'
import { globalNavigator } from '@/core/navigator'
import { usePage } from '@/core/page'
import { isDefault } from './defaultClass'

/** The pupil's classes: first those of the user record, then what the server answers. */
export function classListController() {
  const newest = usePage().latest()

  async function init() {
    const answer = await newest(userService.getUser()).catch(() => null)
    if (answer && root.user) root.user.classList = answer.data.classList
  }

  init()
  return reactive({
    classes: computed(() =>
      (root.user?.classList ?? []).map(item => ({
        item,
        name: shorten(classTitle(item), 15),
        school: shorten(item.school ?? '', 20),
        isDefault: isDefault(item),
      })),
    ),
    pushDetailPage: (item: ClassRecord) =>
      globalNavigator.pushPage('pages/personalCenter/app/midifyClass', { data: { item } }),
    pushAddNewClassPage: () => globalNavigator.pushPage('pages/personalCenter/app/addNewClass'),
  })
}
