import { root, type User } from '@/core/appState'
import { tellFailure } from '@/core/notices'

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
    tellFailure(failure, refusal)
  }
}
