import { promiseTimeout, until } from '@vueuse/core'
import { files } from '@/platform/files'
import { tellOpener } from './player/openerList'
import { AGAIN, awaitDueTask } from './player/saves/dueTask'
import { isRefusedForGood } from './player/saves/failures'
import { recordOf } from './player/saves/savedRecord'
import { savePhotograph, sendKept } from './player/saves/sendKept'
import { tellLoss } from './player/saves/tellLoss'
import { type Left, takeUnfinished } from './player/saves/unfinished'
import { handIn } from './wordDictation/handIn'
import { addPhotograph, type Photograph, photographs, sendPhotograph } from './writing/photographs'

/** The longest pause between two tries to send a photograph, in milliseconds: each costs the pupil data. */
const LONGEST = 160_000

const exist = async (paths: string[]) => (await Promise.all(paths.map(files.exists))).every(Boolean)

async function finishDictation({ item, photos, arrived, end }: Left<'dictation'>) {
  const ids = new Map(arrived)
  const fail = () => tellLoss(item, '听写的照片没有提交成功，请重新拍照上传', end)
  if (!(await awaitDueTask(item))) return end()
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
  let failures = 0
  let isRefused = false
  function fail(failure: unknown) {
    isRefused = isRefusedForGood(failure)
    if (++failures === 2 || isRefused) tellLoss(item, text)
  }
  for (let pause = AGAIN; !isRefused; pause = Math.min(2 * pause, LONGEST)) {
    await sendPhotograph(record, save, fail)
    if (photographs.get(record)?.resourceId !== resourceId) return
    await promiseTimeout(pause)
  }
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
