import { device } from './device'

async function saveOnDevice(path: string) {
  const { Media } = await import('@capacitor-community/media')
  // An iPhone has one album for all.
  const album = device.platform === 'Android' ? await Media.getAlbumsPath() : undefined
  await Media.savePhoto({ path, albumIdentifier: album?.path })
}

/**
 * Saves a picture among the pupil's photographs; a browser downloads it under this name. Another server has to allow it
 * by CORS. Rejects when the picture doesn't load.
 */
export async function saveToPhotoAlbum(name: string, address: string) {
  const picture = new Image()
  picture.crossOrigin = 'anonymous'
  picture.src = address
  await picture.decode()
  const canvas = document.createElement('canvas')
  canvas.width = picture.naturalWidth
  canvas.height = picture.naturalHeight
  canvas.getContext('2d')?.drawImage(picture, 0, 0)
  const dataUrl = canvas.toDataURL('image/png')
  if (device.inApp) return saveOnDevice(dataUrl)
  const link = document.createElement('a')
  link.href = dataUrl
  link.download = name
  link.click()
}
