import { beforeEach, expect, test, vi } from 'vitest'
import { device } from '@/platform/device'
import { updateService } from '@/platform/updateService'
import { updateStandIn } from '@/platform/updateStandIn'
import { usePlatform } from '@/testing/platform'
import { versionDialog } from '../notices'
import { checkForUpdate, hotVersionResult, updateFor } from './updateCheck'

const platform = usePlatform()
beforeEach(() => {
  versionDialog.visible = false
  vi.spyOn(console, 'debug').mockReturnValue()
})

test.each([
  ['2.22.9', '2.23.0', 'forced'],
  ['1.30.0', '2.0.0', 'forced'],
  ['2.23.11', '2.23.12', 'optional'],
  ['2.23.11.1', '2.23.11.2', 'optional'],
  ['2.24.0', '2.23.12', 'holden'],
  ['2.23', '2.23.1', 'holden'],
  ['2.x.1', '2.23.1', 'holden'],
  ['2.23.11', '2.23.11', 'holden'],
])('%s against %s is %s', (installed, released, result) => {
  expect(hotVersionResult(installed, released)).toBe(result)
})

const STORE = { updateStyle: true }
const CONTENT = { updateStyle: false }

test.each([
  ['web', '22311', '2.22.0', '2.23.11', { ...CONTENT, forceUpdateFlag: true }],
  ['web', '22311', '2.23.10', '2.23.11', { ...CONTENT, forceUpdateFlag: false }],
  ['web', '22310', '2.22.0', '2.23.11', { ...STORE, forceUpdateFlag: true }],
  ['iOS', '22310', '2.23.10', '2.23.11', { ...STORE, forceUpdateFlag: false }],
  ['Android', '223110', '2.23.10', '2.23.11', { ...CONTENT, forceUpdateFlag: false }],
  ['Android', '223109', '2.23.10', '2.23.11', { ...STORE, forceUpdateFlag: false }],
  ['web', '22310', '3.0.5', '2.9.9', null],
  ['web', '22311', '2.23.11', '2.23.11', null],
] as const)(
  '%s build %s with %s installed and %s released',
  (system, buildVersion, installed, release, update) => {
    vi.spyOn(device, 'platform', 'get').mockReturnValue(system)
    const info = {
      buildVersion,
      currentWebVersion: installed,
      previousWebVersion: '',
      readyToInstallWebVersion: '',
      appVersion: '',
    }
    expect(updateFor(info, { release, min_native_interface: 22311 })).toEqual(
      update && { newVersion: release, ...update },
    )
  },
)

test('a shell that installs no content hears of the store only', async () => {
  vi.spyOn(updateService, 'installsContent').mockReturnValue(false)
  const info = { currentWebVersion: '2.22.0', buildVersion: '22311' }
  const update = (min_native_interface: number) =>
    updateFor(info, { release: '2.23.11', min_native_interface })
  expect(update(22311)).toBeNull()
  expect(update(22312)).toMatchObject(STORE)
})

test('the check opens the dialog, says that nothing is newer, or that nobody could tell', async () => {
  updateStandIn.play({ currentWebVersion: '2.23.11' })
  expect(await checkForUpdate()).toBe('current')
  platform.fail('chcp.json', 0)
  expect(await checkForUpdate()).toBe('unreachable')
  updateStandIn.play({ currentWebVersion: '2.22.0' })
  expect(await checkForUpdate()).toBe('opened')
  expect(versionDialog).toMatchObject({ visible: true, newVersion: '2.23.11', forceUpdateFlag: true })
  const requests = platform.received.length
  expect(await checkForUpdate()).toBe('opened')
  expect(platform.received).toHaveLength(requests)
})
