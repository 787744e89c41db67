import { beforeEach, expect, test, vi } from 'vitest'
import { capture } from '@/platform/camera'
import { permissions } from '@/platform/permissions'
import { takingPhotos } from './takingPhotos'

vi.mock('@/platform/camera')

const photos = takingPhotos({ camera: { quality: 50 }, album: { quality: 80 } })

async function take(choice?: number) {
  const taken = photos.take()
  await photos.choose(choice)
  return taken
}

beforeEach(() => {
  photos.refusal = null
  vi.restoreAllMocks()
  vi.mocked(capture).mockImplementation(async ({ source, quality }) => `${source} ${quality}`)
})

test('a picture comes from the camera or the album, each with its own options', async () => {
  expect([await take(0), await take(1), await take()]).toEqual(['camera 50', 'album 80', undefined])
  vi.mocked(capture).mockRejectedValue(new Error('cancelled'))
  expect(await take(0)).toBeUndefined()
  expect(photos.refusal).toBeNull()
})

test.each([
  [0, 'requestCamera', 'cameraAuthorized', '没有相机权限'],
  [1, 'requestPhotos', 'photosAuthorized', '没有相册权限'],
] as const)(
  'the system is asked once, and a refusal explained: %i',
  async (choice, request, check, title) => {
    const asks = vi.spyOn(permissions, request).mockResolvedValue(false)
    vi.spyOn(permissions, check).mockResolvedValue(false)
    expect(await take(choice)).toBeUndefined()
    const text = '请在设备的【设置】里,允许Tolvane网访问相机,才能完成拍照哦'
    expect(photos.refusal).toEqual({ title, text })
    await take(choice)
    expect(photos.refusal?.text).toBe(text.replaceAll(',', '，'))
    expect(asks).toHaveBeenCalledOnce()
  },
)
