import { expect, test } from 'vitest'
import { usePlatform } from '@/testing/platform'
import { urlOf } from './config'
import { http } from './http'

const platform = usePlatform()
const options = { leftOut: { count: 0, title: '' } }
const [SENT, FILLED] = [
  { id: 7, title: null },
  { id: 7, title: '', count: 0 },
]

test.each([
  ['a record', http.get, SENT, FILLED],
  [
    'a list',
    http.list,
    [SENT, null, { id: 8, count: 3, title: 'a' }],
    [FILLED, null, { id: 8, count: 3, title: 'a' }],
  ],
  ['a page of a list', http.page, { total: 1, rows: [SENT] }, { total: 1, rows: [FILLED] }],
  ['nothing', http.get, null, null],
])('what a server has left out of %s is there', async (_, ask, body, data) => {
  platform.signIn()
  platform.fail('/sec/users', 201, { body })
  expect((await ask(urlOf('appStudentExtendPath', '/sec/users'), options)).data).toEqual(data)
})
