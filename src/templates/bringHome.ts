import { until } from '@vueuse/core'
import { ask } from '@/common-components/dialogs/asking'
import type { LaunchItem } from '@/common-components/homework/launchItem'
import { hasFailedAnalysis } from '@/common-components/homework/photoPage'
import { openHomework } from '@/common-components/homework/router'
import { readTaskItem } from '@/common-components/homework/taskRecords'
import { broadcast } from '@/core/broadcast'
import { globalNavigator } from '@/core/navigator'
import { files } from '@/platform/files'
import { tellOpener } from './player/openerList'
import { recordOf } from './player/saves/savedRecord'
import { savePhotograph, sendKept } from './player/saves/sendKept'
import { type Left, takeUnfinished } from './player/saves/unfinished'
import { wasOpened } from './player/saves/visits'
import { handIn } from './wordDictation/handIn'
import { addPhotograph, type Photograph, photographs, sendPhotograph } from './writing/photographs'

/** Nothing if another device has handed the homework in, or its teacher has deleted it: then there is nothing to do. */
async function openTask(item: LaunchItem) {
  const task = await readTaskItem(item, { isQuiet: true })
  const isHandedIn = task?.statusId === 3 || (task?.statusId === 5 && !hasFailedAnalysis(task))
  return isHandedIn ? undefined : task
}

/** Tells on the home page what has got lost, and leads to the homework. */
const tellLoss = (item: LaunchItem, text: string, end = () => {}) =>
  broadcast('askAtHome', async () => {
    const home = globalNavigator.topPage
    // Whoever has opened the test meanwhile has seen it there.
    const task = wasOpened(recordOf(item)) ? undefined : await openTask(item)
    const goes = task && (await ask({ text, name: task.title, no: '知道了', yes: '去看看' }, home))
    end()
    if (goes) await openHomework(task, 'latest', home)
  })

const exist = async (paths: string[]) => (await Promise.all(paths.map(files.exists))).every(Boolean)

async function finishDictation({ item, photos, arrived, end }: Left<'dictation'>) {
  const ids = new Map(arrived)
  const fail = () => tellLoss(item, '听写的照片没有提交成功，请重新拍照上传', end)
  if (!(await openTask(item))) return end()
  if (!(await exist(photos.filter(photo => !ids.has(photo))))) return fail()
  await handIn({ item, photos, arrived: ids }, () => true, fail)
  await tellOpener(item)
}

async function finishPhotograph({ item, path, resourceId, end }: Left<'photograph'>) {
  const record = recordOf(item)
  const text = '作文的照片没有上传成功，请到作文题里重新上传'
  const save = (photograph: Photograph) => savePhotograph(item, resourceId).then(photograph.end)
  if (!(await exist([path]))) return tellLoss(item, text, end)
  // The pupil may have taken another one already.
  await until(() => photographs.has(record)).toBe(false)
  await addPhotograph(item, path, resourceId)
  await sendPhotograph(record, save, () => tellLoss(item, text))
}

/** Nobody can rate a recording later. */
function tellRatings() {
  const left = takeUnfinished('rating')
  for (const record of new Set(left.map(({ item }) => recordOf(item)))) {
    const lost = left.filter(({ item }) => recordOf(item) === record)
    const numbers = lost
      .map(({ number }) => number)
      .sort((one, other) => one - other)
      .join('、')
    tellLoss(lost[0].item, `口语第${numbers}题没有得到评分，请重做`, () => {
      for (const { end } of lost) end()
    })
  }
}

/** Finishes what earlier starts of the app have left of this pupil's work. */
export async function bringHome() {
  tellRatings()
  await sendKept()
  // What fails is taken up by the next start.
  for (const left of takeUnfinished('dictation')) finishDictation(left).catch(() => {})
  for (const left of takeUnfinished('photograph')) await finishPhotograph(left).catch(() => {})
}
