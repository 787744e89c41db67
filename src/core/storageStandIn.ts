/** Keeps its values as properties, as a real storage does. */
class Memory {
  [key: string]: unknown

  getItem(key: string) {
    return this[key] ?? null
  }

  setItem(key: string, value: string) {
    this[key] = value
  }

  removeItem(key: string) {
    delete this[key]
  }
}

/** Where a browser forbids the app to store anything, the look at its storage fails. Then all is kept until the app ends. */
for (const name of ['localStorage', 'sessionStorage'] as const) {
  try {
    window[name].getItem('')
  } catch {
    Object.defineProperty(window, name, { value: new Memory() })
  }
}

// Makes this file a module, which a test can load later.
export {}
