import type { User } from '@/core/appState'
import { takeBackButton } from '@/core/backStack'
import { urlOf } from '@/core/config'
import { userService } from '@/core/loginService'
import { loadingModal, showAlert } from '@/core/notices'
import { signedTransfer } from '@/core/signedTransfer'
import { files } from '@/platform/files'
import type { TakingPhotos } from './takingPhotos'

/** Short: the loading overlay blocks the app until the upload has ended. */
const TIME_LIMIT = 20_000

/**
 * Lets the pupil take or choose a picture and uploads it as the portrait. Resolves to the new user record, to null when
 * only that failed to load, and to undefined when the portrait stays as it was.
 */
export async function changeAvatar(photos: TakingPhotos): Promise<User | null | undefined> {
  const picture = await photos.take()
  if (!picture) return
  const waiting = new AbortController()
  const stop = () => waiting.abort()
  const timer = setTimeout(stop, TIME_LIMIT)
  const releaseBackButton = takeBackButton(stop)
  try {
    return await loadingModal.during(send(picture, waiting.signal))
  } catch {
    showAlert('提示', '图片上传失败')
  } finally {
    clearTimeout(timer)
    releaseBackButton()
    files.remove(picture).catch(() => {})
  }
}

async function send(picture: string, signal: AbortSignal) {
  await signedTransfer.upload(picture, urlOf('resourcePath', '/sec/resources/image'), { signal })
  const stopped = new Promise<null>(resolve => signal.addEventListener('abort', () => resolve(null)))
  const user = userService.getUser().then(
    ({ data }) => data,
    () => null,
  )
  return Promise.race([user, stopped])
}
