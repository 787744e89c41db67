import { SecureStorage } from '@aparajita/capacitor-secure-storage'
import { device } from './device'

const KEY = 'password'

/** A browser has no protected store: anything kept there could be read by any script, so this lasts one visit. */
let ofThisVisit: string | null = null
const memory = {
  getItem: async () => ofThisVisit,
  async setItem(_: string, password: string) {
    ofThisVisit = password
  },
  async removeItem() {
    ofThisVisit = null
  },
}

const store = device.inApp ? SecureStorage : memory

/** One password in the device's protected store: key chain or key store. */
export const credentials = {
  /** '' when there is none or the device won't give it, so the pupil types it again. */
  async read() {
    try {
      return (await store.getItem(KEY)) ?? ''
    } catch (error) {
      console.warn('remembered login not readable', error)
      return ''
    }
  },
  /** Never rejects: without a stored password the pupil can still sign in. */
  async write(password: string) {
    try {
      await store.setItem(KEY, password)
    } catch (error) {
      console.warn('login not remembered', error)
    }
  },
  async forget() {
    try {
      await store.removeItem(KEY)
    } catch (error) {
      console.warn('login not forgotten', error)
    }
  },
}
