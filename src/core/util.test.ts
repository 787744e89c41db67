import { expect, test } from 'vitest'
import * as util from './util'

const noon = new Date(0)

test.each(['  ', '\u3000\u00a0', 0, false, null, undefined, [], {}, noon])('%j is empty', value => {
  expect(util.isEmpty(value)).toBe(true)
})

test.each(['0', Number.NaN, true, [0], { a: undefined }, () => 0])('%j is not empty', value => {
  expect(util.isEmpty(value)).toBe(false)
})

const functions = { ...util } as unknown as Record<string, (value: unknown) => unknown>

test.each([
  ['processUserResponse', 'turn\u3000off', 'turn off'],
  ['processUserResponse', 'na\u2006ge\u3000', 'nage'],
  ['processUserResponse', ' two\t\n words ', 'two words'],
  ['processUserResponse', 'it’s ＡＢＣ！', "it's ABC!"],
  ['processUserResponse', '\u3000 ', '\u3000 '],
  ['toHalfWidth', '（１＋ｘ）\u3000。', '(1+x) 。'],
  ['textWidth', '三个字 é', 8],
  ['textWidth', null, 0],
  ['fileNameOf', '/sec/resources/image/42', '42'],
  ['fileNameOf', '42', '42'],
  ['isPhoneNumber', '13800138000', true],
  ['isPhoneNumber', '23800138000', false],
  ['isPhoneNumber', '138001380001', false],
  ['isPhoneNumber', '13800138000\n', false],
])('%s of %j is %j', (name, value, result) => {
  expect(functions[name](value)).toEqual(result)
})

test('a clone shares nothing but dates and the like', () => {
  // biome-ignore lint/suspicious/noSparseArray: a list with a gap is what is copied
  const source = { list: [{ a: 1 }, , noon], none: null }
  const copy = util.clone(source)
  expect(copy).toEqual({ list: [{ a: 1 }, noon], none: null })
  expect(copy.list[0]).not.toBe(source.list[0])
  expect(copy.list[1]).toBe(noon)
})

test('a shuffle reaches every order of the same items', () => {
  const orders = new Set(Array.from({ length: 500 }, () => util.shuffle(['a', 'b', 'c']).join('')))
  expect([...orders].sort()).toEqual(['abc', 'acb', 'bac', 'bca', 'cab', 'cba'])
})
