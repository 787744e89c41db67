import { expect, test } from 'vitest'
import { harmless, languageOf, safeAddress } from './sanitiser'

test.each([
  [' https://a.example/b ', 'https://a.example/b'],
  ['HTTP://a.example', 'HTTP://a.example'],
  ['javascript:x()//https://a.example', ''],
  ['//a.example', ''],
  [null, ''],
])('the safe address of %j is %j', (url, result) => {
  expect(safeAddress(url)).toBe(result)
})

test.each([
  ['<p >a<BR>b</p >', '<p>a<br>b</p>'],
  ['<b onclick="x()">a</b>', '<b>a</b>'],
  ['<b>a</b><bdo\nonclick="x()">b</bdo>', '<b>a</b><bdo>b</bdo>'],
  ['<b>a</b><script>x()</script>', '<b>a</b>'],
  ['<span class="blank-end" onclick="x()">a</span>', '<span class="blank-end">a</span>'],
  ['<span class="blank-place place-1 van-overlay">a</span>', '<span class="blank-place place-1">a</span>'],
])('of %j only the harmless part is left', (text, left) => {
  const box = document.createElement('div')
  box.innerHTML = harmless(text)
  expect(box.innerHTML).toBe(left)
})

test.each([
  ['<b>We</b> like it.', 'en'],
  ['3 notebooks cost 18 yuan.', 'en'],
  ['He', 'en'],
  ['“cat”是什么意思？', undefined],
  ['zhuāng', undefined],
  ['5 cm', undefined],
  ['ab = ba', undefined],
  ['\\(\\frac{1}{2}\\)', undefined],
  ['<img alt="cat" src="cat.png">', undefined],
])('a screen reader reads %j with the voice %j', (text, language) => {
  expect(languageOf(text)).toBe(language)
})
