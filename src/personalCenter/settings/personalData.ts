import { root, type User } from '@/core/appState'
import type { Failure } from '@/core/http'
import { showAlert } from '@/core/notices'

/** Shows a new value at once. If the server refuses it, restores the old one and tells the pupil. */
export async function change<Key extends 'birth' | 'gender'>(
  key: Key,
  value: User[Key],
  save: () => Promise<unknown>,
  refusal: string,
) {
  const { user } = root
  if (!user) return
  const before = user[key]
  user[key] = value
  try {
    await save()
  } catch (failure) {
    user[key] = before
    // A missing network has been reported already.
    if ((failure as Failure).status !== -1) showAlert('提示', refusal)
  }
}
