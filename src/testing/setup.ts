import { beforeEach } from 'vitest'
import { useConfig } from '@/core/config'
import clientConfig from '../../public/config/ClientConfig.json'

beforeEach(() => {
  localStorage.clear()
  sessionStorage.clear()
  useConfig(clientConfig, 'https://www.example.test/')
})

// The sanitiser asks Node for a node's name, which the test browser only knows on the classes below it.
Object.defineProperty(Node.prototype, 'nodeName', {
  get(this: Node) {
    if (this instanceof Element) return this.tagName
    return this.nodeType === Node.TEXT_NODE ? '#text' : '#comment'
  },
})

// KaTeX draws only where it reads that the page keeps to the standards.
Object.defineProperty(document, 'compatMode', { value: 'CSS1Compat' })
