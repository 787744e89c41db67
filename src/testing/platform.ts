import { beforeEach } from 'vitest'
import { client } from '@/core/http'
import { installSessionRules } from '@/core/sessionRules'
import { createPlatform } from '../../server/platform'

/** The stand-in server in the same process, behind the real server access. Call once in a test file. */
export function usePlatform() {
  const platform = createPlatform({ origin: 'https://www.example.test' })
  client.defaults.env = {
    ...client.defaults.env,
    fetch: (request: Request) => platform.fetch(request),
  } as never
  installSessionRules()
  beforeEach(() => platform.reset())
  return platform
}
