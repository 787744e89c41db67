import { userServicezz } from './loginService'
import type { usePage } from './page'
import { session, type TokenRecord, useToken } from './session'

/**
 * Fetches the record of the pupil whom a new token signs in. Only the record makes a change of account complete:
 * until the caller keeps the token, and if the record never comes, whoever was signed in before goes on.
 */
export async function userOf(token: Partial<TokenRecord>, page: ReturnType<typeof usePage>) {
  const own = session.basicAuthHeaderValue
  const putBack = page.untilGone(() => {
    session.basicAuthHeaderValue = own
  })
  useToken(token)
  const { data } = await page.latest()(userServicezz.getUser()).finally(putBack)
  return data
}
