import { tellFailure } from '@/core/notices'

const underway = new WeakMap<object, Set<string>>()

/**
 * Optimistic update of a favourite: the heart changes at once, and back when the server refuses. Until the answer it
 * ignores taps, or screen and server would differ. `record` has to be reactive. Resolves to whether the change is saved.
 */
export async function flip<Key extends string>(
  record: Partial<Record<Key, boolean>>,
  key: Key,
  save: (on: boolean) => Promise<unknown>,
) {
  const waiting = underway.get(record) ?? new Set()
  if (waiting.has(key)) return false
  underway.set(record, waiting.add(key))
  const before = record[key]
  record[key] = !before
  try {
    await save(!before)
    return true
  } catch (failure) {
    record[key] = before
    tellFailure(failure, '没有保存成功，请再试一次')
    return false
  } finally {
    waiting.delete(key)
  }
}
