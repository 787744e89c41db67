import { expect, test } from 'vitest'
import type { Word } from './readingService'
import { linkAt, linkWords, wordListOf } from './wordLinks'

const wordsOf = (...texts: string[]) =>
  texts.map((text, index) => {
    const [optionText, metaData3 = null] = text.split(': ')
    return { questionId: index + 1, questionOptions: [{ optionText }], metaData3 } as Word
  })

test.each([
  [
    ['book', 'look after', 'look', 'after school', 'school'],
    ['look after', 'after school', 'book'],
  ],
  [['car', 'take care of'], ['take care of']],
  [
    ['two', 'one'],
    ['two', 'one'],
  ],
  [['in front of'], ['in front of']],
])('of %j these are linked: %j', (words, linked) => {
  expect(wordListOf(wordsOf(...words)).map(({ questionOptions: [option] }) => option.optionText)).toEqual(
    linked,
  )
})

/** Links are written as "[1:text]" with the number of their word. */
test.each([
  ['only as a whole word', ['go'], 'Going home, he goes to go.', 'Going home, he goes to [1:go].'],
  ['once', ['cat'], 'A cat, a cat.', 'A [1:cat], a cat.'],
  ['not in another case', ['cat'], 'CAT Cats', 'CAT Cats'],
  ['at both ends of the text', ['red: blue'], 'red or blue', '[1:red] or [1:blue]'],
  ['before an apostrophe', ['don'], 'I don’t', 'I [1:don]’t'],
  ['beside a tag', ['sun'], '<p>sun</p>', '<p>[1:sun]</p>'],
  [
    'never in a tag',
    ['class', 'span'],
    '<p class="x">a span of class</p>',
    '<p class="x">a [2:span] of [1:class]</p>',
  ],
  [
    'with its other forms',
    ['go: went&gone'],
    'He went. Go! Gone? gone, go',
    'He [1:went]. Go! Gone? [1:gone], [1:go]',
  ],
  ['within a phrase', ['look after', 'see: look'], 'I look after him', 'I [1:[2:look] after] him'],
  ['spelled with an entity', ['R&amp;B'], 'some R&amp;B music', 'some [1:R&amp;B] music'],
  ['not without a text', [''], 'some text', 'some text'],
])('a word is linked %s', (_, words, html, expected) => {
  const linked = linkWords(html, wordsOf(...words))
  expect(
    linked.replace(/<span class="wordCardItem wordCardItem-(\d)">/g, '[$1:').replaceAll('</span>', ']'),
  ).toBe(expected)
})

test('a tap finds the innermost word, and none beside the links', () => {
  const words = wordsOf('look after', 'see: look')
  const article = document.createElement('p')
  article.innerHTML = linkWords('I look after him', words)
  const [phrase, form] = article.querySelectorAll('span')
  expect([form, phrase, article].map(tapped => linkAt(tapped, words)?.word.questionId)).toEqual([
    2,
    1,
    undefined,
  ])
})
