/** Reads a stored record; an empty one when there is none, or none that can be parsed. */
export function readRecord<T extends object>(key: string): Partial<T> {
  try {
    return Object(JSON.parse(localStorage.getItem(key) ?? ''))
  } catch {
    return {}
  }
}

/** A full storage throws. The app can go on: the value is only needed at its next start. */
export function keep(key: string, value: string, store: Storage = localStorage) {
  try {
    store.setItem(key, value)
  } catch (error) {
    console.warn(`${key} is not kept`, error)
  }
}

/** Changes some fields of a stored record. */
export const changeRecord = (key: string, changes: object) =>
  keep(key, JSON.stringify({ ...readRecord(key), ...changes }))
