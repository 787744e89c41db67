import { expect, test, vi } from 'vitest'
import { device } from './device'
import { fileStore } from './filesNative'

const folder = (id: string) => `file:///var/mobile/Containers/Data/Application/${id}/`

vi.mock('@capacitor/filesystem', () => ({
  Directory: {},
  Filesystem: {
    getUri: async () => ({ uri: `${folder('NEW')}Documents` }),
    stat: async ({ path }: { path: string }) => ({ name: 'A1.wav', uri: path }),
  },
}))

test.each([
  ['iOS', `${folder('OLD')}tmp/msc/A1.wav`, `${folder('NEW')}tmp/msc/A1.wav`],
  ['iOS', `${folder('OLD').slice(7)}tmp/msc/A1.wav`, `${folder('NEW')}tmp/msc/A1.wav`],
  ['Android', '/storage/emulated/0/msc/A1.wav', 'file:///storage/emulated/0/msc/A1.wav'],
] as const)('%s finds a recording that was kept as %s', async (platform, kept, path) => {
  vi.spyOn(device, 'platform', 'get').mockReturnValue(platform)
  expect(await fileStore.resolve(kept)).toMatchObject({ url: path, type: 'audio/wav' })
})
