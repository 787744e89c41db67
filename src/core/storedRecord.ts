/** A record that the device keeps under this key; an empty one when there is none that can be read. */
export function readRecord<T extends object>(key: string): Partial<T> {
  try {
    return Object(JSON.parse(localStorage.getItem(key) ?? ''))
  } catch {
    return {}
  }
}

/** The other members stay as they are. */
export function changeRecord(key: string, changes: object) {
  localStorage.setItem(key, JSON.stringify({ ...readRecord(key), ...changes }))
}
