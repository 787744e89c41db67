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

const entryOf = ({ uri, name, type, size }: FileInfo): FileEntry => ({
  url: uri,
  name,
  isDirectory: type === 'directory',
  size,
  type: TYPES[name.slice(name.lastIndexOf('.') + 1).toLowerCase()] ?? '',
})

/** Other services give paths with and without a scheme. */
const path = (url: string) => (url.startsWith('/') ? `file://${url}` : url)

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
  resolve: async url => entryOf(await Filesystem.stat({ path: path(url) })),
  list: async folder => (await Filesystem.readdir({ path: path(folder) })).files.map(entryOf),
  copy: async (from, to) => void (await Filesystem.copy({ from: path(from), to: path(to) })),
  rename: (from, to) => Filesystem.rename({ from: path(from), to: path(to) }),
  remove: url => Filesystem.deleteFile({ path: path(url) }),
  displayUrl: async url => Capacitor.convertFileSrc(path(url)),
}
