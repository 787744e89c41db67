import type { WordDetail } from './records'

const WORD = /([\p{L}\p{N}'’-]+)/u

const isSame = (one: string | null, other: string) =>
  one?.toLowerCase().replaceAll('’', "'") === other.toLowerCase().replaceAll('’', "'")

export const lookOf = ({ Score }: WordDetail) => (Score < 3 ? 'wrong' : Score < 4 ? '' : 'right')

/** The text with its own punctuation and lines; each word in it shows how it was read. */
export function markWords(html: string, words: WordDetail[]) {
  const { body } = new DOMParser().parseFromString(html, 'text/html')
  const walker = document.createTreeWalker(body, NodeFilter.SHOW_TEXT)
  const texts: Text[] = []
  while (walker.nextNode()) texts.push(walker.currentNode as Text)

  const spans = texts.flatMap(text => {
    // Every second piece is a word.
    const pieces = text.data.split(WORD).map((piece, index) => {
      if (index % 2 === 0) return piece
      const span = document.createElement('span')
      span.textContent = piece
      return span
    })
    text.replaceWith(...pieces)
    return pieces.filter(piece => piece instanceof HTMLElement)
  })
  let next = 0
  for (const word of words) {
    const place = spans.findIndex((span, index) => index >= next && isSame(span.textContent, word.Word))
    if (place < 0) continue
    spans[place].className = lookOf(word)
    next = place + 1
  }
  return body.innerHTML
}
