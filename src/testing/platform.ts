import { beforeEach } from 'vitest'
import { root } from '@/core/appState'
import { storeToken } from '@/core/session'
import { installSessionRules } from '@/core/sessionRules'
import { createPlatform } from '../../server/platform'

const aborted = ({ signal }: Request) =>
  new Promise<never>((_, reject) => signal.addEventListener('abort', () => reject(signal.reason)))

/** The stand-in server in the same process, behind the real server access. Call once in a test file. */
export function usePlatform() {
  const platform = createPlatform({ origin: 'https://www.example.test' })
  globalThis.fetch = async (input, init) => {
    const request = new Request(input, init)
    // A request that is aborted at once never leaves the browser.
    await Promise.resolve()
    request.signal.throwIfAborted()
    const answer = await Promise.race([platform.fetch(request), aborted(request)])
    // Browsers give the names of headers in lower case, the tests' window does not.
    const headers = new Map([...answer.headers].map(([name, value]) => [name.toLowerCase(), value]))
    return Object.defineProperty(answer, 'headers', { value: headers })
  }
  installSessionRules()
  beforeEach(() => platform.reset())
  return Object.assign(platform, {
    /** The requests so far whose paths hold this text. */
    sent: (part: string) => platform.received.filter(({ path }) => path.includes(part)),
    /** A sample pupil, by default the one with two classes. */
    signIn(index = 0) {
      const pupil = platform.state.pupils[index]
      storeToken({ refresh_token: '', ...platform.state.sessions.open(pupil) })
      root.user = pupil.user
      return pupil
    },
  })
}
