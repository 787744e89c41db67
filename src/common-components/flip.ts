import { tellFailure } from '@/core/notices'

const underway = new WeakMap<object, Set<string>>()

/**
 * A heart follows the finger at once, and goes back when the server refuses. Until the answer is there it takes no
 * second tap: screen and server would part. `record` has to be reactive. Tells whether the change holds.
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
    tellFailure(failure, '操作没有成功，请再试一次')
    return false
  } finally {
    waiting.delete(key)
  }
}
