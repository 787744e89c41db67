import { ref } from 'vue'
import { listen } from '@/core/broadcast'

/** A photograph that the answers lack. */
export class UploadFailed extends Error {}

/** What has not arrived yet, with the record of answers that it belongs to. The next visit waits for it, too. */
const missing = new Map<Promise<unknown>, string>()
listen('signingOut', lastWork => lastWork.push(...missing.keys()))

/** Photographs and recordings travel apart from the answers that name them. */
export function trackUploads(record: string) {
  const isWaiting = ref(false)
  const missingHere = () => [...missing].flatMap(([upload, owner]) => (owner === record ? upload : []))

  return {
    /** The questions are covered until everything has arrived. */
    awaitsUploads: isWaiting,

    /**
     * Whoever hands in or leaves waits for this upload, which has to end. It resolves once the answers hold what was
     * sent. If it rejects, the pupil is told and stays, until the function returned is called: the upload is tried
     * anew, or nobody wants it any more.
     */
    onItsWay(upload: Promise<unknown>) {
      missing.set(upload, record)
      const forget = () => void missing.delete(upload)
      upload.then(forget, () => {})
      return forget
    },

    hasUploads: () => missingHere().length > 0,

    async uploadsArrived() {
      isWaiting.value = true
      try {
        await Promise.all(missingHere())
      } catch {
        throw new UploadFailed('有照片没有上传成功，请重新上传')
      } finally {
        isWaiting.value = false
      }
    },
  }
}
