import { filterPath } from '@/core/util'
import type { FileEntry, FileStore } from './files'

/** A browser page has no files of its own: photographs and recordings stay in memory for one visit. */
const kept = new Map<string, Blob>()
const addresses = new Map<string, string>()

export function keepFile(url: string, content: Blob) {
  forgetAddress(url)
  kept.set(url, content)
}

export function contentOf(url: string) {
  const content = kept.get(url)
  if (!content) throw new Error(`No such file: ${url}`)
  return content
}

function forgetAddress(url: string) {
  URL.revokeObjectURL(addresses.get(url) ?? '')
  addresses.delete(url)
}

function entryOf(url: string): FileEntry {
  const { size, type } = contentOf(url)
  return { url, name: filterPath(url), isDirectory: false, size, type }
}

export const fileStore: FileStore = {
  audioFolder: async () => 'media/',
  resolve: async url => entryOf(url),
  list: async folder =>
    [...kept.keys()]
      .filter(url => url.startsWith(folder) && !url.slice(folder.length).includes('/'))
      .map(entryOf),
  copy: async (from, to) => keepFile(to, contentOf(from)),
  async rename(from, to) {
    keepFile(to, contentOf(from))
    await this.remove(from)
  },
  async remove(url) {
    contentOf(url)
    forgetAddress(url)
    kept.delete(url)
  },
  async displayUrl(url) {
    const address = addresses.get(url) ?? URL.createObjectURL(contentOf(url))
    addresses.set(url, address)
    return address
  },
}
