import { letterOf } from '@/common-components/filters'
import {
  fillPlaces,
  firstLetterOf,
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

/** No card has room for more signs of an article. */
const ENOUGH = 300

/** Cut behind a paragraph: what is left open there closes by itself. */
function shortened(html: string) {
  const end = html.indexOf('</p>', ENOUGH)
  return end < 0 ? html : html.slice(0, end)
}

const block = (html: string) => `<div>${html}</div>`

const { vocabularySingleOption, vocabularyMultiOption } = QuestionType
const HAS_CHOICES: number[] = [vocabularySingleOption, vocabularyMultiOption]

/** A question with room for what is missing, and what there is to choose from. */
function questionText({ QuestionText, QuestionTypeId, Options }: Question) {
  const choices = HAS_CHOICES.includes(QuestionTypeId) ? Options : []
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
    return `${firstLetterOf(group, BlankText)}&ensp;${index + 1}&ensp;`
  })
  const words = hasWordBank ? wordBankOf(article).join('&emsp;') : ''
  return [words, shortened(numbered)]
}

function linesOf({ Question, Article, Video, ...group }: QuestionGroup) {
  if (Question) return questionText(Question)
  if (Article) return [`<b>${Article.ArticleTitle ?? ''}</b>`, ...articleText({ Article, ...group })]
  return (Video?.VideoQuestions ?? []).map(({ QuestionText }, index) => `${index + 1}. ${QuestionText}`)
}

/** What the card of a wrong question says, as markup: nothing of a broken one, or of a kind that it doesn't know. */
export function cardText(group: QuestionGroup | null) {
  try {
    return group ? linesOf(group).filter(Boolean).map(block).join('') : ''
  } catch (error) {
    console.error('A wrong question lacks a part', error)
    return ''
  }
}
