import { rootConfig, urlOf } from '@/core/config'
import { signedTransfer } from '@/core/signedTransfer'

/** All photographs or none. Gives their ids in the order of their arrival. */
export async function uploadAll(
  photos: string[],
  batch: AbortController,
  progress: (percent: number) => void,
) {
  const server = urlOf('preparationResourcePath', rootConfig.storageLocationCode_ocr)
  const ids: string[] = []

  async function upload(photo: string) {
    const { response } = await signedTransfer.upload(photo, server, { signal: batch.signal })
    const { resourceId } = JSON.parse(response)
    if (!resourceId) throw new Error('The platform gave the photograph no id')
    ids.push(resourceId)
    progress(Math.floor((100 * ids.length) / photos.length))
  }

  try {
    await Promise.all(photos.map(upload))
    return ids
  } finally {
    // After a failure the others are of no use.
    batch.abort()
  }
}
