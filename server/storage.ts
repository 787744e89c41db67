import { createHmac, randomUUID } from 'node:crypto'
import type { Context } from 'hono'
import { baiduCloudConfig, baiduCloudConfigWriting } from '../public/config/ClientConfig.json'
import { sendFile } from './resources'
import type { Family } from './state'

interface StoredFile {
  content: Uint8Array<ArrayBuffer>
  type: string
  /** The platform serves a file only after the app has registered it. */
  isRegistered: boolean
}

const ACCOUNTS = [baiduCloudConfig, baiduCloudConfigWriting]

const hmac = (key: string, text: string) => createHmac('sha256', key).update(text).digest('hex')

/** The outside storage of recordings and photographs, and their registration at the platform. */
export const storage: Family = (app, { sessions }) => {
  /** By the last part of their paths, which is their id. */
  const files = new Map<string, StoredFile>()

  app.on(['PUT', 'DELETE'], '/storage/:bucket/:path{.+}', async c => {
    const content = new Uint8Array(await c.req.arrayBuffer())
    const { bucket, path } = c.req.param()
    if (!isSigned(c, bucket, `/${path}`, content.length))
      return c.json({ message: 'The signature does not fit.' }, 403)
    const id = path.slice(path.lastIndexOf('/') + 1)
    if (c.req.method === 'DELETE') return c.body(null, files.delete(id) ? 204 : 404)
    files.set(id, { content, type: c.req.header('Content-Type') ?? '', isRegistered: false })
    return c.body(null, 200)
  })

  const api = app.basePath('/api/zcommon/v1/static/trx')

  api.post('/metadata', c => {
    const file = files.get(c.req.query('resourceId') ?? '')
    if (!file) return c.json({ message: 'The storage has no such file.' }, 404)
    file.isRegistered = true
    return c.json({})
  })

  app.on(
    'GET',
    ['trx/resource', 'resource'].map(path => `/api/zcommon/v1/static/${path}`),
    c => {
      const file = files.get(c.req.query('resourceId') ?? '')
      if (!file?.isRegistered) return c.json({ message: 'There is no such resource.' }, 404)
      return sendFile(c, file.content, file.type)
    },
  )

  /** Photographs of handwriting come to the platform itself. */
  app.post('/zuul/api/zcommon/v1/static/resource', async c => {
    if (!sessions.pupilOf(c.req.header('Authorization'))) return c.json({ error: 'invalid_token' }, 401)
    const { file } = await c.req.parseBody()
    if (!(file instanceof File)) return c.json({ message: 'There is no file in the form.' }, 400)
    const resourceId = randomUUID()
    const content = new Uint8Array(await file.arrayBuffer())
    files.set(resourceId, { content, type: file.type, isRegistered: true })
    return c.json({ resourceId })
  })
}

/** Signs the request once more, as the scheme "bce-auth-v1" wants it, and compares. */
function isSigned(c: Context, bucket: string, path: string, size: number) {
  const [scheme, ak, date, validity, names = '', signature] = (c.req.header('Authorization') ?? '').split('/')
  const account = ACCOUNTS.find(known => known.bucket === bucket && known.ak === ak)
  const age = Date.now() - Date.parse(date)
  if (!account || age > Number(validity) * 1000 || date !== c.req.header('x-bce-date')) return false

  // The request came to this server's own address, and not every client tells the length.
  const known: Record<string, string> = {
    host: `${bucket}.${account.endpoint}`,
    'content-length': String(size),
  }
  const signedValue = (name: string) => known[name] ?? c.req.header(name) ?? ''
  const headers = names.split(';').map(name => `${name}:${encodeURIComponent(signedValue(name))}`)
  const request = [c.req.method, encodeURI(path), '', ...headers].join('\n')
  const key = hmac(account.sk, [scheme, ak, date, validity].join('/'))
  return names.includes('host') && signature === hmac(key, request)
}
