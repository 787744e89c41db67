import { ask } from '@/common-components/dialogs/asking'
import type { LaunchItem } from '@/common-components/homework/launchItem'
import { hasFailedAnalysis } from '@/common-components/homework/photoPage'
import { openPlayer } from '@/common-components/homework/playerPage'
import { openHomework } from '@/common-components/homework/router'
import { readTaskItem } from '@/common-components/homework/taskRecords'
import { broadcast } from '@/core/broadcast'
import { globalNavigator } from '@/core/navigator'
import { recordOf } from './savedRecord'
import { wasOpened } from './visits'

/** Nothing if another device has handed the homework in, or its teacher has deleted it: then there is nothing to do. */
export async function openTask(item: LaunchItem) {
  const task = await readTaskItem(item, { isQuiet: true })
  const isHandedIn = task?.statusId === 3 || (task?.statusId === 5 && !hasFailedAnalysis(task))
  return isHandedIn ? undefined : task
}

/** Tells on the home page what has got lost of a test, and leads there. */
export const tellLoss = (item: LaunchItem, text: string, end = () => {}) =>
  broadcast('askAtHome', async () => {
    const home = globalNavigator.topPage
    const isHomework = item.channel === 'homework'
    // Whoever has opened the test meanwhile has seen it there.
    const isKnown = wasOpened(recordOf(item))
    const task = isHomework && !isKnown ? await openTask(item) : undefined
    const matters = !isKnown && (task || !isHomework)
    const name = task?.title ?? item.title
    const goes = matters && (await ask({ text, name, no: '知道了', yes: '去看看' }, home))
    end()
    if (goes && task) await openHomework(task, 'latest', home)
    else if (goes) await openPlayer(item, path => globalNavigator.pushPage(path, { data: item, from: home }))
  })
