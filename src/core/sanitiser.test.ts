import { expect, test } from 'vitest'
import { safeAddress } from './sanitiser'

test.each([
  [' https://a.example/b ', 'https://a.example/b'],
  ['HTTP://a.example', 'HTTP://a.example'],
  ['javascript:x()//https://a.example', ''],
  ['//a.example', ''],
  [null, ''],
])('the safe address of %j is %j', (url, result) => {
  expect(safeAddress(url)).toBe(result)
})
