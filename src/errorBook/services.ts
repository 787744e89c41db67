import { urlOf } from '@/core/config'
import { http } from '@/core/http'

const BASE = '/api/emendbook/v1/sec'

export interface Textbook {
  homeworkTextbookId: number
  textbookTitle: string
  /** None for a book that serves the whole year. */
  textbookTermTitle?: string | null
  textbookSeriesTitle: string
  imgPath: string | null
  isNewTextBook: boolean
}

export interface Unit {
  homeworkUnitId: number
  desc: string
}

interface KnowledgePoint {
  subCategoryId: number
  subCategoryTitle: string
}

export interface HomeCounts {
  totalCount: number
  /** Not yet corrected. */
  incorrectCount: number
  todayCorrectCount: number
}

export const NO_QUESTIONS: HomeCounts = { totalCount: 0, incorrectCount: 0, todayCorrectCount: 0 }

interface FavouredCounts {
  favouredTotal: number
  correctCount: number
  incorrectCount: number
}

/** How many texts of one kind there are. */
interface ArticleCount {
  questionTypeId: number
  count: number
}

const address = (name: string, subjectId: number) => urlOf('qdPath', `${BASE}/${name}`, { subjectId })

const countsOf =
  <Counts>(name: string, leftOut: Counts) =>
  (subjectId: number) =>
    http.get<Counts>(address(name, subjectId), { leftOut })

const listOf =
  <Row>(name: string) =>
  (subjectId: number) =>
    http.list<Row>(address(name, subjectId))

/** What the error book loads beside its questions. */
export const getService = {
  getTextbooks: listOf<Textbook>('getErrorTextbook'),
  getKnowledge: listOf<KnowledgePoint>('getErrorUserKnowledge'),
  getErrorHomepageCount: countsOf('getErrorHomepageCount', NO_QUESTIONS),
  getFavouredCount: countsOf<FavouredCounts>('getFavouredCount', {
    favouredTotal: 0,
    correctCount: 0,
    incorrectCount: 0,
  }),
  getArticleCount: listOf<ArticleCount>('getArticleCount'),

  getHomeworkUnit: (homeworkTextbookId: number) =>
    http.list<Unit>(urlOf('qdPath', '/api/teacher/v1/sec/getHomeworkUnit', { homeworkTextbookId })),

  /** The names of the kinds of reading. */
  getLookUpValue: () =>
    http.page<{ lookupCode: string; description: string }>(
      urlOf('infraBasePath', '/sec/listLookupValues', { lookupType: 'ReadingQuestionType' }),
    ),
}
