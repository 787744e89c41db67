import { fileNameOf } from '@/core/util'
import { FILE_LIFETIME, type FileEntry, FileGone, type FileStore } from './files'

/** The files of this visit. There are no others when the page came by plain http: then there is no `caches`. */
const kept = new Map<string, Blob>()
const addresses = new Map<string, string>()

/** Keeps the files after a restart. The keys are addresses relative to the page's. */
const store = 'caches' in window ? openStore() : undefined
/** A full device may not open the store. Its files are not gone then, so `contentOf` must not say so. */
const openedStore = store?.catch(() => undefined)

async function openStore() {
  const cache = await caches.open('files')
  dropOld(cache).catch(() => {})
  return cache
}

/** Browsers delete no old cache entries by themselves, and the space is small. */
async function dropOld(cache: Cache) {
  for (const request of await cache.keys()) {
    const date = (await cache.match(request))?.headers.get('Date') ?? ''
    if (Date.now() - Date.parse(date) > FILE_LIFETIME) await cache.delete(request)
  }
}

export async function keepFile(url: string, content: Blob) {
  forgetAddress(url)
  kept.set(url, content)
  const answer = new Response(content, { headers: { Date: new Date().toUTCString() } })
  await store
    ?.then(cache => cache.put(url, answer))
    .catch(error => console.warn('kept for this visit only:', url, error))
}

export async function contentOf(url: string) {
  const content = kept.get(url) ?? (await (await store?.then(cache => cache.match(url)))?.blob())
  if (!content) throw new FileGone(`No such file: ${url}`)
  return content
}

function forgetAddress(url: string) {
  URL.revokeObjectURL(addresses.get(url) ?? '')
  addresses.delete(url)
}

async function entryOf(url: string): Promise<FileEntry> {
  const { size, type } = await contentOf(url)
  return { url, name: fileNameOf(url), isDirectory: false, size, type }
}

async function allUrls() {
  const base = new URL('.', document.baseURI).href
  const stored = (await (await openedStore)?.keys()) ?? []
  return [...new Set([...kept.keys(), ...stored.map(({ url }) => decodeURI(url.slice(base.length)))])]
}

export const fileStore: FileStore = {
  audioFolder: async () => 'media/',
  keep: keepFile,
  contentOf,
  resolve: entryOf,
  list: async folder =>
    Promise.all(
      (await allUrls())
        .filter(url => url.startsWith(folder) && !url.slice(folder.length).includes('/'))
        .map(entryOf),
    ),
  async remove(url) {
    await contentOf(url)
    forgetAddress(url)
    kept.delete(url)
    await (await openedStore)?.delete(url)
  },
  async displayUrl(url) {
    const address = addresses.get(url) ?? URL.createObjectURL(await contentOf(url))
    addresses.set(url, address)
    return address
  },
}
