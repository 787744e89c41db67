import { beforeEach, expect, it, vi } from 'vitest'
import { files } from './files'
import { keepFile } from './filesWeb'
import { fileTransfer } from './fileTransfer'

const FOLDER = 'media/'
const SOUND = `${FOLDER}word-1`

let answer: (request: Request) => Response | Promise<Response>

beforeEach(async () => {
  vi.stubGlobal('fetch', async (url: string, request: RequestInit) => answer(new Request(url, request)))
  for (const { url } of await files.list(FOLDER)) await files.remove(url)
})

it('gives a sound its name only when all of it has arrived', async () => {
  answer = async () => {
    expect(await files.exists(SOUND)).toBe(false)
    return new Response('sound')
  }
  await fileTransfer.download('https://cdn.example.test/word-1', SOUND)
  expect(await files.list(FOLDER)).toMatchObject([{ url: SOUND, size: 5 }])
})

it.each([
  ['refused', () => new Response('no', { status: 403 }), 403],
  ['without network', () => Promise.reject(new TypeError('Failed to fetch')), -1],
])('a download %s tells its status, leaves no part and keeps the former file', async (_, failure, status) => {
  await keepFile(SOUND, new Blob(['older']))
  answer = failure
  await expect(fileTransfer.download('https://cdn.example.test/word-1', SOUND)).rejects.toMatchObject({
    status,
  })
  expect(await files.list(FOLDER)).toMatchObject([{ url: SOUND, size: 5 }])
})

it('sends the bare file when the headers name its type, else a form', async () => {
  await keepFile('photos/1.jpg', new Blob(['picture'], { type: 'image/jpeg' }))
  const seen: string[] = []
  answer = async request => {
    seen.push(`${request.method} ${request.headers.get('content-type')?.split(';')[0]}`)
    return new Response('{"resourceId":7}')
  }
  const server = 'https://files.example.test/1.jpg'
  const headers = { 'Content-Type': 'image/jpeg', Host: 'files.example.test' }
  await fileTransfer.upload('photos/1.jpg', server, { httpMethod: 'PUT', headers })
  expect(await fileTransfer.upload('photos/1.jpg', server)).toEqual({ response: '{"resourceId":7}' })
  expect(seen).toEqual(['PUT image/jpeg', 'POST multipart/form-data'])
})

it('tells nobody where a photograph was taken, and changes nothing else', async () => {
  const part = (marker: number, text: string) =>
    Buffer.from([0xff, marker, 0, text.length + 2, ...Buffer.from(text)])
  const photo = (place: string) =>
    Buffer.concat([
      Buffer.from([0xff, 0xd8]),
      part(0xe0, 'JFIF'),
      part(0xe1, place),
      part(0xe2, 'colours'),
      part(0xda, ''),
      Buffer.from('\xff\xe1\0\x08picture', 'latin1'),
    ])
  await keepFile('photos/1.jpg', new Blob([photo('31.2304N 121.4737E')]))
  let sent = Buffer.of()
  answer = async request => {
    sent = Buffer.from(await request.arrayBuffer())
    return new Response()
  }
  const headers = { 'Content-Type': 'image/jpeg' }
  await fileTransfer.upload('photos/1.jpg', 'https://files.example.test/1.jpg', { headers })
  expect(sent.equals(photo('\0'.repeat(18)))).toBe(true)
})

it('ends without an answer when nothing moves any more', async () => {
  await keepFile('photos/1.jpg', new Blob(['picture']))
  answer = ({ signal }) =>
    new Promise((_, reject) => signal.addEventListener('abort', () => reject(signal.reason)))
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  const sent = fileTransfer.upload('photos/1.jpg', 'https://files.example.test/1.jpg')
  const outcome = expect(sent).rejects.toMatchObject({ status: -1 })
  await vi.advanceTimersByTimeAsync(60_000)
  vi.useRealTimers()
  await outcome
})

it('a browser that can’t open its storage keeps new files for this visit, and takes no old one for lost', async () => {
  vi.stubGlobal('caches', { open: async () => Promise.reject(new DOMException('Disk full', 'UnknownError')) })
  vi.resetModules()
  const { fileTransfer: transfer } = await import('./fileTransfer')
  const { FileGone, files: kept } = await import('./files')
  answer = async () => new Response('sound')
  await transfer.download('https://cdn.example.test/word-1', SOUND)
  expect(await kept.list(FOLDER)).toMatchObject([{ url: SOUND, size: 5 }])
  await expect(kept.resolve(`${FOLDER}older`)).rejects.not.toBeInstanceOf(FileGone)
})
