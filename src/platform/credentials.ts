import { registerPlugin } from '@capacitor/core'

/** One login in the device's protected store (key chain or key store). */
export interface CredentialStore {
  read(): Promise<{ password: string }>
  write(login: { name: string; password: string }): Promise<void>
  forget(): Promise<void>
}

const store = registerPlugin<CredentialStore>('CredentialStore', {
  web: () => import('./credentialsWeb').then(({ MemoryStore }) => new MemoryStore()),
})

export const credentials = {
  /** The remembered password; '' when there is none or the device won't give it, so the pupil types it again. */
  async read() {
    try {
      return (await store.read()).password
    } catch (error) {
      console.warn('remembered login not readable', error)
      return ''
    }
  },
  /** A device that won't keep the login must not keep the pupil out. */
  write: (name: string, password: string) =>
    store.write({ name, password }).catch(error => console.warn('login not remembered', error)),
  forget: () => store.forget().catch(error => console.warn('login not forgotten', error)),
}
