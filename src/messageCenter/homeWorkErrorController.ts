import { oneAtATime } from '@/core/doubleTap'
import { globalNavigator } from '@/core/navigator'
import { usePage } from '@/core/page'

/** Shown instead of a homework that its teacher has deleted. */
export function homeWorkErrorController() {
  const { page, close } = usePage()

  /** From the homework centre the way back leads home, not through the old messages. */
  async function goHomeWork() {
    if (!(await globalNavigator.pushPage('pages/homeWork/app/task'))) return
    const { pages } = globalNavigator
    const below = pages[pages.indexOf(page) - 1]
    if (below?.path === 'pages/messageCenter/message') globalNavigator.close(below)
    close()
  }

  return { goHomeWork: oneAtATime(goHomeWork) }
}
