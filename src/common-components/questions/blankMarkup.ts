import { plainText } from '@/core/sanitiser'
import type { Article, ArticleBlank, Question, QuestionGroup } from './records'

/** Drawn anew at every start, so that no text from a server can hold a place of its own. */
const PLACE = `place${Math.random().toString(36).slice(2)}-`

const place = (index: number) => `<span class="blank-place ${PLACE}${index}"></span>`

/** A stop or a closing bracket behind a place would else begin the next line. */
const keepStops = (html: string) =>
  html.replace(
    /(<span class="blank-place[^>]*><\/span>)([.,:;!?)”’。，、；：！？）》」』】]+)/g,
    '<span class="blank-end">$1$2</span>',
  )

export interface BlankPlace {
  element: Element
  /** Position of its question in the group, or of the blank in a stem. */
  index: number
}

/** The places that a prepared text holds, once it stands on the screen. */
export function findPlaces(text: Element): BlankPlace[] {
  return [...text.querySelectorAll(`[class*="${PLACE}"]`)].map(element => ({
    element,
    index: Number(element.className.split(PLACE)[1]),
  }))
}

/** For a text that is only looked at: what stands in each place, as markup. */
export const fillPlaces = (html: string, fill: (index: number) => string) =>
  html.replace(new RegExp(`${PLACE}(\\d+)">`, 'g'), (place, index) => place + fill(Number(index)))

/** Blanks that are not active belong to nothing: their markers stay as they are written. */
export const isActiveBlank = ({ BlankId, Sequence }: ArticleBlank) => Boolean(Sequence) && BlankId !== 0

export const questionOfBlank = (questions: Question[], { BlankId }: ArticleBlank) =>
  questions.findIndex(question => question.BlankId === BlankId)

/** The forms in a marker: "[3_colour:::color]" holds two. What stands in inner brackets is never split. */
export function restoreSentence(marker: string, sequence: string) {
  const content = marker.slice(sequence.length + 2, -1)
  const forms = ['']
  let depth = 0
  for (const part of content.split(/([[\]{}]|:::)/)) {
    if (part === ':::' && depth === 0) {
      forms.push('')
      continue
    }
    if (part === '[' || part === '{') depth++
    if (part === ']' || part === '}') depth--
    forms[forms.length - 1] += part
  }
  return forms
}

/** Finds the markers of a label, in braces and in brackets. */
function markersOf(sequence: string, flags: string) {
  const label = sequence.replace(/[^\p{L}\p{N}]/gu, '\\$&')
  return [`\\{${label}_([^}]*)\\}`, `\\[${label}_([^\\]]*)\\]`].map(marker => new RegExp(marker, flags))
}

function replaceTextBlank(html: string, sequence: string, badge?: string) {
  const written = markersOf(sequence, 'i').find(marker => marker.test(html))
  return written ? html.replace(written, marker => badge ?? restoreSentence(marker, sequence)[0]) : html
}

/** A marker and the text of its blank may spell a sign each in its own way: "don&#39;t", "don't". */
const isSameText = (one = '', other = '') => one === other || plainText(one) === plainText(other)

/** The page lays the texts out itself. */
export const withoutStyles = (html: string) => html.replace(/style="[^"]*"/gi, '')

export interface ArticleSettings {
  /** The markers of question blanks stay as they are written. */
  keepsQuestionMarkers?: boolean
  /** Everything from the first table to the end of the last is left out. */
  dropsTables?: boolean
  /** Stands for every blank without a question, in place of its word. */
  badge?: string
}

/** The text of an article with its words restored and an empty place for each question. */
export function prepareArticle(article: Article, settings: ArticleSettings = {}) {
  const { ArticleBlanks, ArticleQuestions } = article
  const questionBlanks: ArticleBlank[] = []

  let html = settings.dropsTables
    ? article.ArticleText.replace(/<table[^>]*>.*<\/table>/is, '')
    : article.ArticleText
  html = withoutStyles(html)

  for (const blank of ArticleBlanks.filter(isActiveBlank)) {
    if (questionOfBlank(ArticleQuestions, blank) >= 0) questionBlanks.push(blank)
    else html = replaceTextBlank(html, blank.Sequence, settings.badge)
  }
  if (settings.keepsQuestionMarkers) return html
  for (const blank of questionBlanks) {
    for (const markers of markersOf(blank.Sequence, 'g')) {
      const written = [...html.matchAll(markers)].find(([, text]) => isSameText(text, blank.BlankText))
      if (written) html = html.replace(written[0], place(questionOfBlank(ArticleQuestions, blank)))
    }
  }
  return keepStops(html)
}

/**
 * An article whose markers only show where its questions point: "[B1_word]" becomes "21.". A marker ends with
 * the word of a question, which may hold brackets, else at its first bracket.
 */
export function numberArticle({ Article }: QuestionGroup, first = 1) {
  const { ArticleText, ArticleQuestions } = Article as Article
  let next = first
  const isAsked = (text: string) => ArticleQuestions.some(({ BlankText }) => isSameText(text, BlankText))

  function numberPart(part: string) {
    const label = /^\[B\d+_/i.exec(part)?.[0]
    if (!label) return part
    const ends = [...part.matchAll(/\]/g)].map(({ index }) => index)
    const wordEnd = ends.find(end => isAsked(part.slice(label.length, end)))
    if (wordEnd !== undefined) return `${next++}.${part.slice(wordEnd + 1)}`
    return ends.length ? part.slice(ends[0] + 1) : part
  }

  return withoutStyles(ArticleText)
    .split(/(?=\[B\d+_)/i)
    .map(numberPart)
    .join('')
}

/** The stem of a question with a place for each "[BLANK]". */
export function prepareStem(html: string) {
  let next = 0
  return keepStops(html.replace(/\[BLANK\]/gi, () => place(next++)))
}
