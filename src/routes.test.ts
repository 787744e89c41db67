import { expect, test } from 'vitest'
import { firstPage } from './routes'

test.each(['', '#/unknown', '#/constructor', '#/detailMessages'])(
  'the address "%s" starts the app as usual',
  hash => {
    expect(firstPage(hash)).toBe('pages/startPage')
  },
)
