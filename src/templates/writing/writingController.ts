import { bytesToHex } from '@noble/hashes/utils.js'
import { computed, reactive } from 'vue'
import { takingPhotos } from '@/common-components/photos/takingPhotos'
import { rootConfig, urlOf } from '@/core/config'
import { oneAtATime } from '@/core/doubleTap'
import { showAlert } from '@/core/notices'
import { BaiduStorage } from '@/core/objectStorage'
import { files } from '@/platform/files'
import { ask, REMINDER } from '../player/asking'
import type { Group } from '../player/questions/useGroup'
import { templateService } from '../player/templateService'

export const MOST_PHOTOS = 3
/** Seconds: a photograph of full size may take its time. */
const SIGNATURE_VALIDITY = 1200
const MISSING = 'images/writing/default_img.png'

/** Plain http has no `crypto.randomUUID`. */
function uuid() {
  const bytes = crypto.getRandomValues(new Uint8Array(16))
  bytes[6] = (bytes[6] & 0x0f) | 0x40
  bytes[8] = (bytes[8] & 0x3f) | 0x80
  return bytesToHex(bytes).replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-')
}

const keyOf = (id: string) => `/userdata/resources/${id[0]}/${id}`

const askAgain = () => ask({ dialog_title: REMINDER, dialog_content: '网络异常,请重试', dialog_sure: '重试' })

/** A composition on paper: its photographs belong to the whole test, which is saved whenever they change. */
export function writingController({ player }: Pick<Group, 'player'>) {
  const { submitData, isPhotoIng, saveWritingData } = player
  const camera = takingPhotos({
    camera: { quality: 80, saveToAlbum: true },
    album: { quality: 80 },
  })

  function storage() {
    const account = rootConfig.baiduCloudConfigWriting
    if (!account) throw new Error('No storage for writings is configured')
    return new BaiduStorage(account, SIGNATURE_VALIDITY)
  }

  const events = reactive({
    camera,
    successImgs: computed(() => submitData.ImageResourceUUIDList ?? []),
    /** Ids of photographs that could not be shown. */
    missing: [] as string[],
    pictures: computed((): string[] =>
      events.successImgs.map(resourceId =>
        events.missing.includes(resourceId)
          ? MISSING
          : urlOf('resourcePath', '/static/trx/resource', { resourceId }),
      ),
    ),
    isUploading: false,
    /** The picture that is looked at from nearby. */
    reviewed: '',

    async checkPhoto() {
      if (events.isUploading) return
      if (events.successImgs.length >= MOST_PHOTOS) return showAlert('提示', '图片大于3张')
      isPhotoIng.value = true
      try {
        const picture = await camera.take()
        if (picture) await upload(picture)
      } finally {
        isPhotoIng.value = false
      }
    },

    /** A photograph that can't be shown is not in the storage either. */
    cancelImg: oneAtATime(async (index: number) => {
      const id = events.successImgs[index]
      try {
        if (!events.missing.includes(id)) await storage().deleteBlob(keyOf(id))
      } catch {
        return askAgain()
      }
      saveWritingData(events.successImgs.filter(other => other !== id))
    }),
  })

  async function upload(picture: string) {
    const resourceId = uuid()
    events.isUploading = true
    try {
      const { fileName, contentType } = await storage().putBlob(picture, keyOf(resourceId))
      const storageLocationCode = rootConfig.storageLocationCodeWriting
      const isKnown = await templateService
        .metadata({ storageLocationCode, resourceId, fileName, contentType })
        .then(
          () => true,
          () => false,
        )
      if (isKnown && events.successImgs.length < MOST_PHOTOS) {
        saveWritingData([...events.successImgs, resourceId])
      }
    } catch {
      askAgain()
    } finally {
      events.isUploading = false
      files.remove(picture).catch(() => {})
    }
  }

  return events
}
