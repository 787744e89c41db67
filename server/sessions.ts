import { randomUUID } from 'node:crypto'
import type { Pupil } from './samplePupils'

export interface TokenRecord {
  token_type: string
  access_token: string
  refresh_token?: string
}

export type Sessions = ReturnType<typeof createSessions>

/** The tokens given out so far and whose they are. */
export function createSessions(seconds: number) {
  const accessTokens = new Map<string, { pupil: Pupil; issued: number }>()
  const refreshTokens = new Map<string, Pupil>()

  function open(pupil: Pupil, type: 'Bearer' | 'Eduyun' | 'mock' = 'Bearer'): TokenRecord {
    const access_token = randomUUID()
    accessTokens.set(`${type} ${access_token}`, { pupil, issued: Date.now() })
    if (type !== 'Bearer') return { token_type: type, access_token }
    const refresh_token = randomUUID()
    refreshTokens.set(refresh_token, pupil)
    return { token_type: type, access_token, refresh_token }
  }

  return {
    /** Counts for tokens that are already out, too. */
    seconds,
    open,
    /** A refresh token buys one new record and is then used up. */
    renew(refreshToken: string) {
      const pupil = refreshTokens.get(refreshToken)
      refreshTokens.delete(refreshToken)
      return pupil && open(pupil)
    },
    pupilOf(authorization = ''): Pupil | undefined {
      const session = accessTokens.get(authorization)
      return session && Date.now() - session.issued < this.seconds * 1000 ? session.pupil : undefined
    },
    expireAccess: () => accessTokens.clear(),
    expireRefresh: () => refreshTokens.clear(),
  }
}
