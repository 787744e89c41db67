import type { User } from '@/core/appState'
import { urlOf } from '@/core/config'
import { userServicezz } from '@/core/loginService'
import { loadingModal, showAlert } from '@/core/notices'
import { signedTransfer } from '@/core/signedTransfer'
import { files } from '@/platform/files'
import type { TakingPhotos } from './takingPhotos'

/**
 * Lets the pupil take or choose a picture and makes it the pupil's own. Gives the user record that names it: null
 * when only that didn't come, nothing when the picture stays as it was.
 */
export async function changeAvatar(photos: TakingPhotos): Promise<User | null | undefined> {
  const picture = await photos.take()
  if (!picture) return
  try {
    return await loadingModal.during(send(picture))
  } catch {
    showAlert('提示', '图片上传失败')
  } finally {
    files.remove(picture).catch(() => {})
  }
}

async function send(picture: string) {
  await signedTransfer.upload(picture, urlOf('resourcePath', '/sec/resources/image'))
  return userServicezz.getUser().then(
    ({ data }) => data,
    () => null,
  )
}
