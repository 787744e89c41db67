import type { Context } from 'hono'
import type { ErrorBookParams, ErrorBookRow } from '../../src/common-components/errorBookService'
import type { QuestionGroup } from '../../src/templates/player/records'
import { addressOf, type Family } from '../state'
import { contentOf } from '../templates/builders'
import { answerWith } from '../templates/sittings'
import {
  errorBookOf,
  filtered,
  knowledgeIdOf,
  questionTypeOf,
  taxonomyOf,
  unitsOf,
  type WrongQuestion,
} from './book'
import { READING_KINDS, TEXTBOOKS } from './samples'

const [SINGLE, ARTICLE] = [2, 3]

const rowOf = (question: WrongQuestion): ErrorBookRow<QuestionGroup> => ({
  id: question.id,
  subjectId: question.subjectId,
  errorCount: question.errorCount,
  favoured: question.favoured,
  answerDate: question.answerDate,
  subMasteryTitle: question.knowledge,
  questionTypeId: questionTypeOf(question),
  assessmentQuestionTaxonomyType: taxonomyOf(question),
  objectVersionNumber: 1,
  QuestionGroups: question.answered,
})

/** The largest first. */
const ORDERS: Record<ErrorBookParams['orderBy'], (question: WrongQuestion) => number> = {
  answerDate: ({ answerDate }) => answerDate,
  errorCount: ({ errorCount }) => errorCount,
  questionTypeOrder: question => -100 * taxonomyOf(question) - questionTypeOf(question),
}

const numbers = (list = '') => (list ? list.split(',').map(Number) : [])

/** The lists of the error book. Its practices are in templates/practice.ts. */
export const errorBook: Family = (app, state) => {
  const api = app.basePath('/api/emendbook/v1/sec')

  api.get('/getErrorBookList', c => {
    const query = c.req.query()
    const found = filtered(errorBookOf(state, c), {
      subjectId: Number(query.subjectId),
      unitIdList: numbers(query.unitIdList),
      assessmentOwnerIdList: numbers(query.assessmentOwnerIdList),
      assessmentQuestionTaxonomyTypeList: numbers(query.assessmentQuestionTaxonomyTypeList),
      questionTypeIdList: numbers(query.questionTypeIdList),
      isFavoured: query.isFavoured === 'true',
    })
    const order = ORDERS[query.orderBy as ErrorBookParams['orderBy']] ?? ORDERS.answerDate
    found.sort((one, other) => order(other) - order(one) || other.answerDate - one.answerDate)
    const end = Number(query.page) * Number(query.pageSize)
    const rows = found.slice(end - Number(query.pageSize), end).map(rowOf)
    return answerWith(c, state, { total: found.length, rows })
  })

  api.post('/isFavoured', async c => {
    const { id, favoured } = await c.req.json<{ id: number; favoured: boolean }>()
    const question = errorBookOf(state, c).questions.find(each => each.id === id)
    if (!question) return c.json({ message: 'There is no such question.' }, 404)
    question.favoured = favoured
    return c.json({})
  })

  /** The same by the ids of the questions, as a correction knows them. */
  const favour = '/api/emend/v1/sec/errorbook/favour'
  const withIds = (c: Context, ids: number[]) =>
    errorBookOf(state, c).questions.filter(({ group }) =>
      contentOf(group).questions.some(({ QuestionId }) => ids.includes(QuestionId)),
    )
  const idsAsked = (c: Context) => numbers(c.req.query('questionIds'))

  app.get(favour, c => c.json(idsAsked(c).filter(id => withIds(c, [id]).some(({ favoured }) => favoured))))

  app.post(favour, async c => {
    const { questionIds } = await c.req.json<{ questionIds: number[] }>()
    for (const question of withIds(c, questionIds)) question.favoured = true
    return c.json({})
  })

  app.delete(favour, c => {
    for (const question of withIds(c, idsAsked(c))) question.favoured = false
    return c.json({})
  })

  api.get('/getErrorHomepageCount', c => {
    const book = errorBookOf(state, c)
    const subjectId = Number(c.req.query('subjectId'))
    const found = filtered(book, { subjectId })
    return c.json({
      totalCount: found.length,
      incorrectCount: found.filter(({ isCorrected }) => !isCorrected).length,
      todayCorrectCount: book.reviewedToday[subjectId],
    })
  })

  api.get('/getFavouredCount', c => {
    const subjectId = Number(c.req.query('subjectId'))
    const found = filtered(errorBookOf(state, c), { subjectId, isFavoured: true })
    const correctCount = found.filter(({ isCorrected }) => isCorrected).length
    return c.json({ favouredTotal: found.length, correctCount, incorrectCount: found.length - correctCount })
  })

  api.get('/getArticleCount', c => {
    const subjectId = Number(c.req.query('subjectId'))
    const found = filtered(errorBookOf(state, c), {
      subjectId,
      assessmentQuestionTaxonomyTypeList: [ARTICLE],
    })
    return c.json(
      Object.keys(READING_KINDS).map(kind => ({
        questionTypeId: Number(kind),
        count: found.filter(question => questionTypeOf(question) === Number(kind)).length,
      })),
    )
  })

  api.get('/getErrorUserKnowledge', c => {
    const subjectId = Number(c.req.query('subjectId'))
    const found = filtered(errorBookOf(state, c), {
      subjectId,
      assessmentQuestionTaxonomyTypeList: [SINGLE],
    })
    return c.json(
      [...new Set(found.map(({ knowledge }) => knowledge))].map(subCategoryTitle => ({
        subCategoryId: knowledgeIdOf(subCategoryTitle),
        subCategoryTitle,
      })),
    )
  })

  api.get('/getErrorTextbook', c =>
    c.json(
      TEXTBOOKS.filter(({ subjectId }) => subjectId === Number(c.req.query('subjectId'))).map(
        ({ id, title, term, series, picture, isNew }) => ({
          homeworkTextbookId: id,
          textbookTitle: title,
          textbookTermTitle: term,
          textbookSeriesTitle: series,
          imgPath: picture
            ? addressOf(state, c, `/cdn/api/zcommon/v1/static/secured/resource?resourceId=${picture}`)
            : '',
          isNewTextBook: isNew,
        }),
      ),
    ),
  )

  app.get('/api/teacher/v1/sec/getHomeworkUnit', c =>
    c.json(unitsOf(Number(c.req.query('homeworkTextbookId')))),
  )

  /** Only these codes are ever asked for. */
  app.get('/api/cms-infra/v1/sec/listLookupValues', c =>
    c.json({
      rows: Object.entries(READING_KINDS).map(([lookupCode, description]) => ({ lookupCode, description })),
    }),
  )
}
