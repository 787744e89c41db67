import type { CredentialStore } from './credentials'

/** A browser has no protected store: anything kept there could be read by any script, so this lasts one visit. */
export class MemoryStore implements CredentialStore {
  private password = ''

  async read() {
    return { password: this.password }
  }
  async write(login: { password: string }) {
    this.password = login.password
  }
  async forget() {
    this.password = ''
  }
}
