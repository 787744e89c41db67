import { type OralGroup, questionsIn } from '../../src/templates/oral/records'
import type {
  Article,
  ArticleBlank,
  Option,
  Question,
  QuestionCategory,
  QuestionGroup,
} from '../../src/templates/player/records'

/** Ids are given out when a test is put together: see `numbered`. */
const NO_ID = 0

interface Asked {
  text: string
  options: Option[]
  why: string
  level: number
}

/** Choices; those that begin with "*" are right. */
const choices = (texts: string[]) =>
  texts.map((text, index) => ({
    OptionText: [text.replace(/^\*/, '')],
    IsOptionCorrect: text.startsWith('*'),
    IsSelectedByUser: false,
    SortOrder: index + 1,
  }))

const accepted = (blanks: string[][], inputs: string[]) =>
  blanks.map((forms, index) => ({
    OptionText: forms,
    IsOptionCorrect: true,
    IsSelectedByUser: false,
    SortOrder: index + 1,
    InputType: inputs[index] ?? 'text',
  }))

/** A question answered by choosing: `why` is the teacher's explanation, `level` the difficulty up to 5. */
export const ask = (text: string, options: string[], why: string, level = 2): Asked => ({
  text,
  options: choices(options),
  why,
  level,
})

/**
 * A question with "[BLANK]" places; each takes one of its accepted forms. `inputs` names the layout of the
 * formula keyboard for blanks that need one.
 */
export const fill = (
  text: string,
  blanks: string[][],
  why: string,
  level = 2,
  inputs: string[] = [],
): Asked => ({
  text,
  options: accepted(blanks, inputs),
  why,
  level,
})

/** Some kinds of questions come with unsorted options: only `SortOrder` gives their order. */
const disordered = (asked: Asked): Asked => ({ ...asked, options: asked.options.toReversed() })

const question = (QuestionTypeId: number, { text, options, why, level }: Asked): Question => ({
  QuestionId: NO_ID,
  QuestionText: text,
  QuestionTypeId,
  Options: structuredClone(options),
  UserResponse: null,
  IsQuestionCorrect: null,
  FeedbackViewed: false,
  CorrectFeedback: `<p>答对了！${why}</p>`,
  IncorrectFeedback: `<p>再想一想：${why}</p>`,
  CalculatedDifficultyLevel: level,
})

const oneQuestion =
  (
    GroupType: number,
    QuestionTypeId: number,
    QuestionTypeTitle: string,
    arranged = (asked: Asked) => asked,
  ) =>
  (asked: Asked, AudioResourceUUId?: string): QuestionGroup => ({
    GroupType,
    UserTimeSpent: 0,
    Question: {
      ...question(QuestionTypeId, arranged(asked)),
      QuestionTypeTitle,
      AudioResourceUUId,
    },
  })

export const singleChoice = oneQuestion(1, 1, '单项选择：从下列选项中选出最佳答案。')
export const multipleChoice = oneQuestion(1, 2, '多项选择：选出所有正确的答案。')
export const typedInOrder = oneQuestion(1, 3, '词汇运用：在空格处填入正确的单词。', disordered)
export const typedAsGiven = oneQuestion(1, 4, '句型转换：按要求完成句子，每空一词。')
export const blanksInOrder = oneQuestion(1, 3, '填空题：在空格处填上正确的答案。')
export const blanksInAnyOrder = oneQuestion(1, 4, '填空题：填上所有的答案，不分先后。')
/** Heard and written on paper. */
export const dictated = oneQuestion(19, 13, '听录音，在纸上写出答案。', disordered)
/** Written on paper and photographed; a teacher gives the points. */
export const writing = oneQuestion(30, 21, '书面表达：按要求写一篇短文。')
export const listeningBlank = oneQuestion(7, 13, '听录音，在空格处填入所缺的单词。', disordered)
export const listeningChoice = oneQuestion(8, 14, '听录音，选出正确的答案。')

const titled = (QuestionTypeId: number, QuestionTypeTitle: string, asked: Asked[]) =>
  asked.map(each => ({ ...question(QuestionTypeId, each), QuestionTypeTitle }))

/** The two variants of a video are its ids at the hosting service. */
export const video = (subtitled: string | null, plain: string | null, questions: Asked[]): QuestionGroup => ({
  GroupType: 3,
  UserTimeSpent: 0,
  Video: {
    VideoInfo: {
      Subtitle: subtitled ? { Sid: subtitled, Source: 'polyv' } : '',
      NoSubtitle: plain ? { Sid: plain, Source: 'polyv' } : '',
    },
    VideoQuestions: titled(5, '看视频，回答问题。', questions),
    FeedbackViewed: false,
  },
})

export const listeningPassage = (AudioResourceUUId: string, questions: Asked[]): QuestionGroup => ({
  GroupType: 9,
  UserTimeSpent: 0,
  Audio: {
    AudioInfo: { AudioResourceUUId },
    AudioQuestions: titled(15, '听短文，选出正确的答案。', questions),
    FeedbackViewed: false,
  },
})

/** Places in an article: [3_colour:::color] or {3_colour}. The label may not hold an underscore. */
const PLACE = /\[([^\s_[\]{}]+)_([^\]]+)\]|\{([^\s_[\]{}]+)_([^}]+)\}/g

const blanksOf = (text: string): ArticleBlank[] =>
  [...text.replaceAll('&rsquo;', '’').matchAll(PLACE)].map(([, square, inSquare, curly, inCurly], index) => ({
    BlankId: index + 1,
    Sequence: square ?? curly,
    BlankText: inSquare ?? inCurly,
  }))

interface ArticleKind {
  GroupType: number
  ArticleType?: string
  QuestionTypeId: number
  title: string
}

const article = (
  { GroupType, ArticleType, QuestionTypeId, title }: ArticleKind,
  ArticleTitle: string,
  ArticleText: string,
  ArticleBlanks: ArticleBlank[],
  asked: [Asked, Partial<Question>?][],
  more: Partial<Article> = {},
): QuestionGroup => ({
  GroupType,
  UserTimeSpent: 0,
  Article: {
    ArticleTitle,
    ArticleText,
    ArticleType,
    ArticleTypeTitle: title,
    ArticleBlanks,
    ArticleQuestions: asked.map(([each, place]) => ({
      ...question(QuestionTypeId, each),
      ArticleId: NO_ID,
      HomeworkQuestionTypeTitle: title.split('：')[0],
      ...place,
    })),
    FeedbackViewed: false,
    ...more,
  },
})

export const reading = (title: string, text: string, questions: Asked[]) =>
  article(
    { GroupType: 2, ArticleType: 'A', QuestionTypeId: 5, title: '阅读理解：阅读短文，选出正确的答案。' },
    title,
    text,
    blanksOf(text),
    questions.map(each => [each]),
  )

/** By the label of its place: what a blank asks. Places that are not named are part of the text. */
type ByPlace<T> = Record<string, T>

const placed = <T>(
  blanks: ArticleBlank[],
  asked: ByPlace<T>,
  make: (each: T, blank: ArticleBlank) => Asked,
) =>
  blanks
    .filter(({ Sequence }) => Sequence in asked)
    .map((blank): [Asked, Partial<Question>] => [
      make(asked[blank.Sequence], blank),
      { BlankId: blank.BlankId, BlankText: blank.BlankText },
    ])

export function cloze(title: string, text: string, asked: ByPlace<Asked>) {
  const blanks = blanksOf(text)
  return article(
    { GroupType: 2, ArticleType: 'B', QuestionTypeId: 6, title: '完形填空：阅读短文，选出每空的最佳答案。' },
    title,
    text,
    blanks,
    placed(blanks, asked, each => each),
  )
}

/** Why a blank takes its word, and how hard that is. */
type Reason = [why: string, level?: number]

const typedArticle =
  (kind: ArticleKind) =>
  (title: string, text: string, reasons: ByPlace<Reason>, AudioResourceUUId?: string) => {
    const blanks = blanksOf(text)
    const given = kind.ArticleType === 'C' ? 1 : 0
    return article(
      kind,
      title,
      text,
      blanks,
      placed(blanks, reasons, ([why, level], { BlankText }) =>
        fill('', [BlankText.split(':::').map(form => form.slice(given))], why, level),
      ),
      { AudioResourceUUId },
    )
  }

export const firstLetterArticle = typedArticle({
  GroupType: 2,
  ArticleType: 'C',
  QuestionTypeId: 7,
  title: '首字母填空：根据首字母提示，补全单词。',
})
export const gapFill = typedArticle({
  GroupType: 2,
  ArticleType: 'G',
  QuestionTypeId: 17,
  title: '短文填空：在空格处填入适当的单词或短语。',
})
export const wordBankArticle = typedArticle({
  GroupType: 15,
  QuestionTypeId: 22,
  title: '选词填空：用方框中的单词补全短文。',
})
export const listeningArticle = typedArticle({
  GroupType: 10,
  QuestionTypeId: 16,
  title: '听短文，在空格处填入所缺的单词。',
})

const boxArticle =
  (kind: ArticleKind) =>
  (title: string, text: string, reasons: ByPlace<Reason>, decoys: string[] = []) => {
    const blanks = blanksOf(text)
    const box = blanks.filter(({ Sequence }) => Sequence in reasons)
    const words = [...box.map(({ BlankText }) => BlankText.split(':::')[0]), ...decoys]
    return article(
      kind,
      title,
      text,
      [...blanks, ...decoys.map(BlankText => ({ BlankId: NO_ID, Sequence: '', BlankText }))],
      placed(blanks, reasons, ([why, level], blank) => {
        const right = box.indexOf(blank)
        return ask(
          '',
          words.map((word, index) => (index === right ? `*${word}` : word)),
          why,
          level,
        )
      }),
    )
  }

export const wordBox = boxArticle({
  GroupType: 2,
  ArticleType: 'D',
  QuestionTypeId: 8,
  title: '选词填空：从方框中选择恰当的词补全短文。',
})
export const sentenceBox = boxArticle({
  GroupType: 2,
  ArticleType: 'E',
  QuestionTypeId: 9,
  title: '补全短文：从方框中选择恰当的句子补全短文。',
})

/** Each place [B1_word] carries the number of its question; every question offers the same choices. */
const choiceArticle =
  (QuestionTypeId: number, title: string) =>
  (name: string, text: string, options: string[], rights: ByPlace<[right: string, ...Reason]>) => {
    const blanks = blanksOf(text)
    while (blanks.length < options.length) blanks.push({ BlankId: NO_ID, Sequence: '', BlankText: '' })
    return article(
      { GroupType: 16, QuestionTypeId, title },
      name,
      text,
      blanks,
      placed(blanks, rights, ([right, why, level], { BlankText }) => {
        const marked = options.map(option => (option === right ? `*${option}` : option))
        return disordered(ask(`<b>${BlankText}</b>`, marked, why, level))
      }),
    )
  }

export const wordsForPlaces = choiceArticle(8, '词语配对：为每个画线处选出恰当的词。')
export const synonymsForPlaces = choiceArticle(23, '同义替换：选出与画线部分意思相近的词。')
export const sentencesForPlaces = choiceArticle(9, '句子配对：为每个标号处选出恰当的句子。')

/** Whatever kind a group is of: the record that holds its answers, and its questions. */
export function contentOf(group: QuestionGroup) {
  const { Question, Article, Video, Audio } = group
  const { OralQuestion, OralParagraph } = group as OralGroup
  if (OralQuestion || OralParagraph)
    return { body: undefined, questions: questionsIn(group) as unknown as Question[] }
  const body = Question ?? Article ?? Video ?? Audio
  const questions = Question
    ? [Question]
    : (Article?.ArticleQuestions ?? Video?.VideoQuestions ?? Audio?.AudioQuestions ?? [])
  return { body, questions }
}

/** Puts groups under their headings and gives every article, blank and question an id of its own. */
export function numbered(testNumber: number, sections: Record<string, QuestionGroup[]>) {
  let last = testNumber * 10_000
  const next = () => ++last
  return Object.entries(structuredClone(sections)).map(
    ([CategoryTitle, QuestionGroups], index): QuestionCategory<QuestionGroup> => {
      for (const group of QuestionGroups) {
        const { questions } = contentOf(group)
        const ArticleId = group.Article && next()
        for (const each of questions) {
          each.QuestionId = next()
          if (ArticleId) each.ArticleId = ArticleId
        }
        for (const blank of [...(group.Article?.ArticleBlanks ?? []), ...questions]) {
          if (blank.BlankId) blank.BlankId += (ArticleId ?? 0) * 100
        }
      }
      // The app knows writing by this id.
      const isWriting = QuestionGroups.some(({ GroupType }) => GroupType === 30)
      return { CategoryId: isWriting ? 9 : index + 1, CategoryTitle, QuestionGroups }
    },
  )
}
