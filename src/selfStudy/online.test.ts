import { expect, test, vi } from 'vitest'
import { notices } from '@/core/notices'
import { usePlatform } from '@/testing/platform'
import { runPage } from '@/testing/runPage'
import { useOnlineGate } from './online'

const platform = usePlatform()

test('whoever goes back while the network is looked for finds nothing covered, and nothing follows', async () => {
  platform.fail('url.json', 200, { delay: 50 })
  const { events: whenOnline, leave } = runPage(useOnlineGate)
  const open = vi.fn()
  whenOnline(open)
  expect(notices.loading).toBe(true)
  leave()
  expect(notices.loading).toBe(false)
  await new Promise(wait => setTimeout(wait, 100))
  expect(open).not.toHaveBeenCalled()
})
