import { registerPlugin } from '@capacitor/core'
import { device } from './device'

interface PhotoAlbum {
  save(picture: { dataUrl: string }): Promise<void>
}

const album = registerPlugin<PhotoAlbum>('PhotoAlbum')

/** Puts a drawn picture among the pupil's photographs; a browser downloads it under this name. */
export async function saveCanvas(canvas: HTMLCanvasElement, name = `${Date.now()}.png`) {
  const dataUrl = canvas.toDataURL('image/png')
  if (device.inApp) return album.save({ dataUrl })
  const link = document.createElement('a')
  link.href = dataUrl
  link.download = name
  link.click()
}

/** Does the same with a picture of the app, or of a server that allows it. Rejects when it doesn't load. */
export async function saveToPhotoAlbum(name: string, address: string) {
  const picture = new Image()
  picture.crossOrigin = 'anonymous'
  picture.src = address
  await picture.decode()
  const canvas = document.createElement('canvas')
  canvas.width = picture.naturalWidth
  canvas.height = picture.naturalHeight
  canvas.getContext('2d')?.drawImage(picture, 0, 0)
  await saveCanvas(canvas, name)
}
