import { reactive, toRefs } from 'vue'
import { ask } from '@/common-components/dialogs/asking'
import type { Failure } from '@/core/http'
import { loadingModal, showAlert } from '@/core/notices'
import { usePage } from '@/core/page'
import { useScreenWakeLock } from '@/core/screenWakeLock'
import { analysedHomework, type PhotoItem } from './analysedHomework'
import { chosenPhotos } from './chosenPhotos'
import { handIn } from './handIn'

const NOTICE = 2000
/** Long enough to read that all has gone well. */
const BRIEFLY = 1000

const NOTICES = {
  successful: ['上传成功'],
  failure: ['上传失败', '请检查网络后重试'],
}

/** Hands in the photographs of a dictation that was written on paper. */
export function wordTakePhotoController() {
  const page = usePage<PhotoItem>()
  const { data: item } = page
  let saving: Promise<unknown> | undefined
  /** The pupil has left while the homework was being handed in: it is sent until it has arrived. */
  let isLeft = false
  const { chosen, arrived, send } = chosenPhotos(page, item)
  const { nextPage, goOn } = analysedHomework(page, async () => saving)

  const events = reactive({
    ...toRefs(chosen),
    title: item.title,
    photoSpecShow: true,
    showsExample: false,
    nophoto: false,
    notice: undefined as keyof typeof NOTICES | undefined,
    get noticeTexts(): string[] {
      return events.notice ? NOTICES[events.notice] : []
    },

    async upload() {
      if (events.loading !== undefined || events.notice === 'successful') return
      if (!events.imgs.length && !events.camera.isComing) {
        events.nophoto = true
        page.after(NOTICE, () => {
          events.nophoto = false
        })
        return
      }
      const photos = await send().catch(fail)
      if (!photos) return
      saving = save(photos)
      await loadingModal.during(saving, page)
      saving = undefined
    },

    /** Whoever has succeeded is on the way to the next page. */
    closeFailure() {
      if (events.notice === 'failure') events.notice = undefined
    },
  })

  function fail(error: unknown) {
    console.warn('not handed in', error)
    events.notice = 'failure'
    page.after(NOTICE, events.closeFailure)
  }

  async function save(photos: string[]) {
    const tellLoss = () => showAlert('提示', '听写的照片没有提交成功，请重新拍照上传')
    try {
      await handIn({ item, photos, arrived }, () => isLeft, tellLoss)
    } catch (failure) {
      const { status } = failure as Failure
      if (status === 409) {
        showAlert('提示', '作业已提交')
        await goOn(await nextPage().catch(() => undefined))
        // Who has no network has been told already.
      } else if (!isLeft && status !== -1) fail(failure)
      return
    }
    events.notice = 'successful'
    page.after(BRIEFLY, async () => {
      const next = 'pages/templates/component/article/wordDictationAnalyze'
      if (!(await page.replaceBy(next, { data: item }))) page.close()
    })
  }

  // Photographs may take longer than a phone stays awake.
  useScreenWakeLock()
  page.onBackButton(async () => {
    if (!events.imgs.length || saving || events.notice === 'successful') return page.close()
    const goesOn = await ask({
      text: '照片还没有上传，离开后需要重新拍照',
      no: '离开',
      yes: '继续上传',
    })
    if (goesOn === false) page.close()
  })
  page.untilGone(() => {
    isLeft = Boolean(saving)
  })
  return events
}
