/** A record that the device keeps under this key; an empty one when there is none that can be read. */
export function readRecord<T extends object>(key: string): Partial<T> {
  try {
    return Object(JSON.parse(localStorage.getItem(key) ?? ''))
  } catch {
    return {}
  }
}

/** A full storage refuses. What is kept is wanted at the next start, so the app goes on without it. */
export function keep(key: string, value: string, store: Storage = localStorage) {
  try {
    store.setItem(key, value)
  } catch (error) {
    console.warn(`${key} is not kept`, error)
  }
}

/** The other members stay as they are. */
export const changeRecord = (key: string, changes: object) =>
  keep(key, JSON.stringify({ ...readRecord(key), ...changes }))
