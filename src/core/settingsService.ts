const values = new Map<string, unknown>()

/** What pages hand to each other for the run of the app. A name that was never set reads as false. */
export const SettingsService = {
  get(name: string) {
    const value = values.get(name)
    return value === undefined ? false : value
  },
  set(name: string, value: unknown) {
    values.set(name, value)
  },
}
