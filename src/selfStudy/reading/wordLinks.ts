import { textOf } from '@/core/sanitiser'
import type { Word } from './readingService'

const LINK = 'wordCardItem'

const textOfWord = ({ questionOptions: [option] }: Word) => textOf(option?.optionText)
const formsOf = ({ metaData3 }: Word) => metaData3?.split('&') ?? []

/** Phrases come first. A word that stands in one of them is explained there. */
export function wordListOf(words: Word[]) {
  const isPhrase = (word: Word) => textOfWord(word).includes(' ')
  const phrases = words.filter(isPhrase)
  const inPhrase = (word: Word) => phrases.some(phrase => textOfWord(phrase).includes(textOfWord(word)))
  return [...phrases, ...words.filter(word => !isPhrase(word) && !inPhrase(word))]
}

const isLetter = (sign: string | undefined) => /[a-z]/i.test(sign ?? '')

/** Where a text first stands as a whole word; -1 when it never does. */
function placeOf(wanted: string, text: string) {
  let place = text.indexOf(wanted)
  while (place >= 0 && (isLetter(text[place - 1]) || isLetter(text[place + wanted.length]))) {
    place = text.indexOf(wanted, place + 1)
  }
  return place
}

function linkFirst(article: HTMLElement, wanted: string, id: number) {
  if (!wanted) return
  const texts = document.createTreeWalker(article, NodeFilter.SHOW_TEXT)
  while (texts.nextNode()) {
    const text = texts.currentNode as Text
    const place = placeOf(wanted, text.data)
    if (place < 0) continue
    const link = document.createElement('span')
    link.className = `${LINK} ${LINK}-${id}`
    const word = text.splitText(place)
    word.splitText(wanted.length)
    word.replaceWith(link)
    link.append(word)
    return
  }
}

/** Makes a link of each word and each of its other forms where the pupil first reads them. */
export function linkWords(html: string, words: Word[]) {
  const article = new DOMParser().parseFromString(html, 'text/html').body
  for (const word of words) {
    for (const text of [...formsOf(word), textOfWord(word)]) linkFirst(article, text, word.questionId)
  }
  return article.innerHTML
}

/** The link that was tapped, and its word. */
export function linkAt(tapped: EventTarget | null, words: Word[]) {
  const link = (tapped as Element).closest(`.${LINK}`)
  const word = words.find(({ questionId }) => link?.classList.contains(`${LINK}-${questionId}`))
  return link && word && { link, word }
}
