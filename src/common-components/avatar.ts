import type { User } from '@/core/appState'
import { urlOf } from '@/core/config'
import { userServicezz } from '@/core/loginService'
import { loadingModal } from '@/core/notices'
import { signedTransfer } from '@/core/signedTransfer'
import { type CaptureOptions, capture } from '@/platform/camera'
import { files } from '@/platform/files'

/**
 * Makes a picture the pupil's own. Gives the user record that names it, unless only that didn't come.
 * Rejects when there is no picture, or the platform didn't take it.
 */
export async function changeAvatar(options: CaptureOptions): Promise<User | undefined> {
  const picture = await capture(options)
  return loadingModal.during(send(picture)).finally(() => files.remove(picture).catch(() => {}))
}

async function send(picture: string) {
  await signedTransfer.upload(picture, urlOf('resourcePath', '/sec/resources/image'))
  const answer = await userServicezz.getUser().catch(() => null)
  return answer?.data
}
