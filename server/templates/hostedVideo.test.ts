import { createHash } from 'node:crypto'
import { expect, test } from 'vitest'
import { hostedVideoDigest, hostedVideoScript } from '../../public/config/ClientConfig.json'
import { createPlatform } from '../platform'

test('the configured digest is that of the script served', async () => {
  const answer = await createPlatform().fetch(`http://localhost${hostedVideoScript}`)
  const digest = createHash('sha384')
    .update(await answer.text())
    .digest('base64')
  expect(`sha384-${digest}`).toBe(hostedVideoDigest)
})
