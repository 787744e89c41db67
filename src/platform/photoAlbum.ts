import { registerPlugin } from '@capacitor/core'
import { device } from './device'

interface PhotoAlbum {
  save(picture: { dataUrl: string }): Promise<void>
}

const album = registerPlugin<PhotoAlbum>('PhotoAlbum')

/** Puts a drawn picture among the pupil's photographs; a browser downloads it. */
export async function saveCanvas(canvas: HTMLCanvasElement) {
  const dataUrl = canvas.toDataURL('image/png')
  if (device.inApp) return album.save({ dataUrl })
  const link = document.createElement('a')
  link.href = dataUrl
  link.download = `${Date.now()}.png`
  link.click()
}
