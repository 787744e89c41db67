import { afterAll, beforeEach, vi } from 'vitest'
import { applyConfig } from '@/core/config'
import clientConfig from '../../public/config/ClientConfig.json'

// The tests' window would ask the real network, past the stand-in server.
vi.mock('@/platform/fetchWithProgress', () => ({
  fetchWithProgress: (url: string, request: RequestInit) => fetch(url, request),
}))

beforeEach(() => {
  localStorage.clear()
  sessionStorage.clear()
  applyConfig(clientConfig, 'https://www.example.test/')
})

// What a test has left waiting would go on after its file, without a window.
const waiting = new Set<ReturnType<typeof setTimeout>>()
const { setTimeout: wait } = globalThis
globalThis.setTimeout = Object.assign((...call: Parameters<typeof wait>) => {
  const timer = wait(...call)
  waiting.add(timer)
  return timer
}, wait)
afterAll(() => waiting.forEach(clearTimeout))

// On a busy machine a second, as Vitest has it, is too short for a page to load and to be drawn.
const { waitFor } = vi
vi.waitFor = (check, options) => waitFor(check, { timeout: 8000, ...(options as { interval?: number }) })

// The sanitiser asks Node for a node's name, which the test browser only knows on the classes below it.
Object.defineProperty(Node.prototype, 'nodeName', {
  get(this: Node) {
    if (this instanceof Element) return this.tagName
    return this.nodeType === Node.TEXT_NODE ? '#text' : '#comment'
  },
})

// KaTeX draws only in standards mode.
Object.defineProperty(document, 'compatMode', { value: 'CSS1Compat' })
