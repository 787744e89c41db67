import { Capacitor } from '@capacitor/core'
import { Directory, type FileInfo, Filesystem } from '@capacitor/filesystem'
import { device } from './device'
import type { FileEntry, FileStore } from './files'

const TYPES: Record<string, string> = {
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  png: 'image/png',
  wav: 'audio/wav',
  mp3: 'audio/mpeg',
  mp4: 'video/mp4',
  mov: 'video/quicktime',
}

const entryOf = ({ uri, name, type, size, mtime }: FileInfo): FileEntry => ({
  url: uri,
  name,
  isDirectory: type === 'directory',
  size,
  savedAt: mtime,
  type: TYPES[name.slice(name.lastIndexOf('.') + 1).toLowerCase()] ?? '',
})

const IOS_FOLDER = /^.*\/Application\/[^/]+\//

/**
 * Other services give paths with and without a scheme. And iOS moves all files of an app with each update: an
 * address that was kept from before leads to where they are now.
 */
async function path(url: string) {
  const whole = url.startsWith('/') ? `file://${url}` : url
  if (device.platform !== 'iOS') return whole
  const { uri } = await Filesystem.getUri({ directory: Directory.Data, path: '' })
  return whole.replace(IOS_FOLDER, folder => IOS_FOLDER.exec(uri)?.[0] ?? folder)
}

const base64Of = (content: Blob) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result).replace(/^.*,/, ''))
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(content)
  })

export const fileStore: FileStore = {
  async audioFolder() {
    const place =
      device.platform === 'Android'
        ? { directory: Directory.External, path: '' }
        : { directory: Directory.Data, path: 'media' }
    if (place.path) await Filesystem.mkdir(place).catch(() => Filesystem.stat(place))
    const { uri } = await Filesystem.getUri(place)
    return uri.replace(/\/*$/, '/')
  },
  keep: async (url, content) =>
    void (await Filesystem.writeFile({ path: await path(url), data: await base64Of(content) })),
  resolve: async url => entryOf(await Filesystem.stat({ path: await path(url) })),
  list: async folder => (await Filesystem.readdir({ path: await path(folder) })).files.map(entryOf),
  copy: async (from, to) => void (await Filesystem.copy({ from: await path(from), to: await path(to) })),
  rename: async (from, to) => Filesystem.rename({ from: await path(from), to: await path(to) }),
  remove: async url => Filesystem.deleteFile({ path: await path(url) }),
  displayUrl: async url => Capacitor.convertFileSrc(await path(url)),
}
