import { letterOf } from '@/common-components/filters'
import {
  fillPlaces,
  numberArticle,
  prepareArticle,
  prepareStem,
  withoutStyles,
  wordBankOf,
} from '@/common-components/questions/blankMarkup'
import {
  type Article,
  GroupType,
  type Question,
  type QuestionGroup,
  QuestionType,
} from '@/common-components/questions/records'
import { plainText } from '@/core/sanitiser'

/** No card has room for more signs of an article. */
const ENOUGH = 300

/** Cut behind a paragraph: what is left open there closes by itself. */
function shortened(html: string) {
  const end = html.indexOf('</p>', ENOUGH)
  return end < 0 ? html : html.slice(0, end)
}

const block = (html: string) => `<div>${html}</div>`

/** A question with room for what is missing; those with one right answer show their choices, too. */
function questionText({ QuestionText, QuestionTypeId, Options }: Question) {
  const choices = QuestionTypeId === QuestionType.vocabularySingleOption ? Options : []
  return [
    fillPlaces(prepareStem(withoutStyles(QuestionText)), () => '&emsp;&emsp;'),
    ...choices.map(({ OptionText: [text] }, index) => `${letterOf(index)}. ${withoutStyles(text)}`),
  ]
}

function articleText(group: QuestionGroup) {
  const article = group.Article as Article
  if (group.GroupType === GroupType.localChoiceArticle) return [numberArticle(group)]

  const hasWordBank = group.GroupType === GroupType.localFibArticle
  const html = prepareArticle(article, {
    dropsTables: hasWordBank,
    keepsQuestionMarkers: article.ArticleType === 'A',
  })
  const numbered = fillPlaces(html, index => {
    const { BlankText } = article.ArticleQuestions[index]
    const given = article.ArticleType === 'C' ? plainText(BlankText ?? '').charAt(0) : ''
    return `${given}&ensp;${index + 1}&ensp;`
  })
  const words = hasWordBank ? wordBankOf(article).join('&emsp;') : ''
  return [words, shortened(numbered)]
}

/** What the card of a wrong question says, as markup. Nothing of a kind that it doesn't know. */
export function cardText(group: QuestionGroup) {
  const { Question, Article, Video } = group
  const lines = Question
    ? questionText(Question)
    : Article
      ? [`<b>${Article.ArticleTitle ?? ''}</b>`, ...articleText(group)]
      : (Video?.VideoQuestions ?? []).map(({ QuestionText }, index) => `${index + 1}. ${QuestionText}`)
  return lines.filter(Boolean).map(block).join('')
}
