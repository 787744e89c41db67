import { reactive } from 'vue'
import { takingPhotos } from '@/common-components/photos/takingPhotos'
import type { Failure } from '@/core/http'
import { loadingModal, showAlert } from '@/core/notices'
import { usePage } from '@/core/page'
import { files } from '@/platform/files'
import { prepareSubmitData } from '../player/builders'
import { templateService } from '../player/templateService'
import { type PhotoItem, tellListAtEnd } from './photoItem'
import { uploadAll } from './uploadAll'

export const MOST_PHOTOS = 6
const NOTICE = 2000
/** Long enough to read that all has gone well. */
const BRIEFLY = 1000
const UPLOAD_LIMIT = 60_000

const NOTICES = {
  successful: ['上传成功'],
  failure: ['上传失败', '请检查网络后重试'],
}

/** Homework that was opened from a list brings no answers along: they are those that the platform has. */
async function answersOf(item: PhotoItem) {
  if (item.submitData) return item.submitData
  const { data } = await templateService.getTestData(item)
  return prepareSubmitData(data, item, { returnsLoaded: true })
}

/** Hands in the photographs of a dictation that was written on paper. */
export function wordTakePhotoController() {
  const page = usePage<PhotoItem>()
  const { data: item } = page
  let cancel = () => {}
  let saving: Promise<unknown> = Promise.resolve()

  const events = reactive({
    title: item.title,
    camera: takingPhotos({
      camera: { quality: 50, width: 600, height: 800, saveToAlbum: true },
      album: { quality: 50, width: 800, height: 800 },
    }),
    /** The newest first. */
    imgs: [] as { path: string; address: string }[],
    photoSpecShow: true,
    showsExample: false,
    nophoto: false,
    /** Per cent; nothing while no photograph is on its way. */
    loading: undefined as number | undefined,
    notice: undefined as keyof typeof NOTICES | undefined,
    get noticeTexts() {
      return events.notice ? NOTICES[events.notice] : []
    },

    async checkPhoto() {
      const path = await events.camera.take()
      if (!path) return
      const address = await files.displayUrl(path)
      if (page.isOpen && events.imgs.length < MOST_PHOTOS) events.imgs.unshift({ path, address })
      else drop(path)
    },

    cancelImg(index: number) {
      for (const { path } of events.imgs.splice(index, 1)) drop(path)
    },

    async loadBtn() {
      if (events.loading !== undefined || events.notice === 'successful') return
      if (!events.imgs.length) {
        events.nophoto = true
        page.after(NOTICE, () => {
          events.nophoto = false
        })
        return
      }
      const ids = await send()
      if (!ids) return
      saving = save(ids)
      await loadingModal.during(saving)
    },

    cancelLoadingDialog: () => cancel(),
    /** Whoever has succeeded is on the way to the next page. */
    cancelLoadImgDialog() {
      if (events.notice === 'failure') events.notice = undefined
    },
  })

  const drop = (path: string) => void files.remove(path).catch(() => {})
  function dropAll() {
    for (const { path } of events.imgs.splice(0)) drop(path)
  }

  function fail() {
    events.notice = 'failure'
    page.after(NOTICE, events.cancelLoadImgDialog)
  }

  /** Gives nothing when the pupil has cancelled, or a photograph did not arrive. */
  async function send() {
    const batch = new AbortController()
    let isCancelled = false
    cancel = () => {
      isCancelled = true
      batch.abort()
    }
    const endLimit = page.after(UPLOAD_LIMIT, () => batch.abort())
    events.loading = 0
    try {
      const photos = events.imgs.map(({ path }) => path)
      return await uploadAll(photos, batch, percent => {
        events.loading = percent
      })
    } catch (error) {
      if (isCancelled) return
      console.warn('photographs not uploaded', error)
      dropAll()
      fail()
    } finally {
      endLimit()
      events.loading = undefined
    }
  }

  async function save(imageResourceUUIDList: string[]) {
    try {
      const submitData = {
        ...(await answersOf(item)),
        imageResourceUUIDList,
        homeworkType: item.homeworkType,
        IsAssessmentCompleted: true,
      }
      await templateService.saveUserResponse(submitData, item.channel)
      item.submitData = submitData
    } catch (failure) {
      if ((failure as Failure).status === 409) showAlert('提示', '作业已提交')
      else fail()
      return
    }
    events.notice = 'successful'
    page.after(BRIEFLY, async () => {
      const next = 'pages/templates/component/article/wordDictationAnalyze'
      if (!(await page.replaceBy(next, { data: item }))) page.close()
    })
  }

  tellListAtEnd(page, item, () => saving)
  page.untilGone(() => {
    cancel()
    dropAll()
  })
  return events
}
