import type { Context } from 'hono'
import type { TextbookSeries } from '../../src/selfStudy/selfStudyService'
import type { Pupil } from '../samplePupils'
import type { Family } from '../state'

const book = (textbookId: number, termName: string, statusCode?: 'TEST') => ({
  textbookId,
  gradeName: '七年级',
  termName,
  statusCode,
})

export const SERIES: TextbookSeries[] = [
  { textbookSeriesId: 11, title: '人教版英语', homeworkTextbooks: [book(701, '上册'), book(702, '下册')] },
  {
    textbookSeriesId: 12,
    title: '外研版英语（衔接小学三年级起点）',
    homeworkTextbooks: [book(711, '上册'), book(712, '下册', 'TEST')],
  },
]

/** The textbook that self-study goes by. Nobody has chosen one yet. */
export const textbooks: Family = app => {
  const api = app.basePath('/api/self-study/v1/textbook/sec')
  const chosen = new Map<Pupil, number>()

  function choiceOf(pupil: Pupil) {
    const textbookId = chosen.get(pupil)
    const series = SERIES.find(({ homeworkTextbooks }) =>
      homeworkTextbooks.some(each => each.textbookId === textbookId),
    )
    const textbook = series?.homeworkTextbooks.find(each => each.textbookId === textbookId)
    return {
      homeworkTextbookId: textbook?.textbookId ?? null,
      homeworkTextbookSeriesId: series?.textbookSeriesId ?? null,
      homeworkTextbookSeriesTitle: series?.title ?? null,
      textbookTitle: textbook ? textbook.gradeName + textbook.termName : null,
    }
  }

  api.get('/getLastSelectedTextbookV2', c => c.json(choiceOf(c.get('pupil'))))

  api.put('/saveUserLastSelectedTextbook', c => {
    chosen.set(c.get('pupil'), Number(c.req.query('textbookId')))
    return c.json(choiceOf(c.get('pupil')))
  })

  function seriesFor(c: Context) {
    const isTested = c.req.query('includeTestTextBook') === 'true'
    return SERIES.map(series => ({
      ...series,
      homeworkTextbooks: series.homeworkTextbooks.filter(({ statusCode }) => isTested || !statusCode),
    }))
  }

  api.get('/selectTextBookSeriesCollection', c => c.json(seriesFor(c)))

  api.get('/selectTextbookSeries', c =>
    c.json(seriesFor(c).map(({ textbookSeriesId, title }) => ({ textbookSeriesId, title }))),
  )

  api.get('/selectTextbooks', c => {
    const asked = Number(c.req.query('textbookSeriesId'))
    const series = seriesFor(c).find(({ textbookSeriesId }) => textbookSeriesId === asked)
    return c.json(series?.homeworkTextbooks ?? [])
  })
}
