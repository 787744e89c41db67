import { ref } from 'vue'

/** A photograph that the answers lack. */
export class UploadFailed extends Error {}

/** Photographs and recordings travel apart from the answers that name them. */
export function trackUploads() {
  const underWay = new Set<Promise<unknown>>()
  const isWaiting = ref(false)

  return {
    /** The questions are covered until everything has arrived. */
    awaitsUploads: isWaiting,

    /**
     * Whoever hands in or leaves waits for this upload, which has to end. It resolves once the answers hold what was
     * sent. If it rejects, the pupil is told and stays.
     */
    onItsWay(upload: Promise<unknown>) {
      underWay.add(upload)
      const end = () => underWay.delete(upload)
      upload.then(end, end)
    },

    hasUploads: () => underWay.size > 0,

    async uploadsArrived() {
      isWaiting.value = true
      try {
        await Promise.all(underWay)
      } catch {
        throw new UploadFailed('有照片没有上传成功，请重新上传')
      } finally {
        isWaiting.value = false
      }
    },
  }
}
