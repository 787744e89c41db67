import { expect, test } from 'vitest'
import clientConfig from '../../public/config/ClientConfig.json'
import { applyConfig, isOwnServer, rootConfig, urlOf } from './config'

test('addresses in the configuration may be relative to the app or absolute', () => {
  const zarpConfig = { ...clientConfig.zarpConfig, baseHapPath: 'https://login.example.org/auth/' }
  applyConfig({ ...clientConfig, zarpConfig, appStorePage: '' }, 'http://localhost:5173/student/')
  expect(rootConfig.zarpConfig).toMatchObject({
    qdPath: 'http://localhost:5173',
    appStudentBasePath: 'http://localhost:5173/api/app-student/v2',
    baseHapPath: 'https://login.example.org/auth',
  })
  expect(rootConfig.appStorePage).toBe('')
})

test('every value of a query is encoded', () => {
  const query = { name: 'a&b=c#%', list: 3, none: null }
  expect(urlOf('infraBasePath', '/search', query)).toBe(
    'https://www.example.test/api/cms-infra/v1/search?name=a%26b%3Dc%23%25&list=3&none=',
  )
  expect(urlOf('preparationResourcePath', 'PLACE', [['id', 1]])).toMatch(/\?storageLocationCode=PLACE&id=1$/)
})

test.each([
  ['https://www.example.test/api/award/v1/sec/list', true],
  ['https://www.example.test', true],
  ['https://www.example.test.example.org/sec', false],
  ['https://example.org/?from=https://www.example.test/sec', false],
  ['http://www.example.test/sec', false],
])('%s is our own server: %s', (url, expected) => expect(isOwnServer(url)).toBe(expected))
