import { beforeEach, expect, test } from 'vitest'
import type { ErrorBookRow } from '../../src/common-components/errorBookService'
import { prepareSubmitData } from '../../src/templates/player/builders'
import type { QuestionGroup } from '../../src/templates/player/records'
import { createPlatform } from '../platform'
import { finishedAnswers } from '../templates/answers'

const platform = createPlatform()
let authorization = ''

beforeEach(() => {
  platform.reset()
  const { token_type, access_token } = platform.state.sessions.open(platform.state.pupils[0])
  authorization = `${token_type} ${access_token}`
})

async function call(path: string, body?: object) {
  const answer = await platform.fetch(`http://localhost/api/emendbook/v1/sec/${path}`, {
    method: body ? 'POST' : 'GET',
    headers: { 'Content-Type': 'application/json', Authorization: authorization },
    body: body && JSON.stringify(body),
  })
  expect(answer.status).toBe(200)
  return answer.json()
}

const list = async (query: object = {}): Promise<{ total: number; rows: ErrorBookRow<QuestionGroup>[] }> => {
  const all = { subjectId: 1, orderBy: 'answerDate', page: 1, pageSize: 50, ...query }
  return call(
    `getErrorBookList?${new URLSearchParams(Object.entries(all).map(([name, value]) => [name, `${value}`]))}`,
  )
}

test.each([
  [{}, 46],
  [{ subjectId: 2 }, 30],
  [{ subjectId: 3 }, 20],
  [{ unitIdList: [510101] }, 8],
  [{ assessmentQuestionTaxonomyTypeList: [3] }, 9],
  [{ assessmentQuestionTaxonomyTypeList: [11], questionTypeIdList: [22] }, 1],
  [{ assessmentQuestionTaxonomyTypeList: [3, 11], questionTypeIdList: [23] }, 10],
  [{ isFavoured: true }, 10],
])('the list for %o holds %i questions', async (query, total) => {
  const answer = await list(query)
  expect(answer.total).toBe(total)
  expect(answer.rows).toHaveLength(total)
})

test('pages and orders', async () => {
  const { rows } = await list({ orderBy: 'errorCount' })
  expect(rows.map(({ errorCount }) => errorCount)).toEqual(
    rows.map(({ errorCount }) => errorCount).toSorted((one, other) => other - one),
  )
  const last = await list({ orderBy: 'errorCount', page: 3, pageSize: 20 })
  expect(last.rows).toEqual(rows.slice(40))
})

test('what a practice sets right leaves the book, and what stays wrong counts once more', async () => {
  const practice = await call('getPractice', { feature: 2, subjectId: 1 })
  const payload = {
    ...prepareSubmitData(practice, { channel: 'errorBook' }),
    ...finishedAnswers(practice, [1]),
  }
  const groups: QuestionGroup[] = practice.QuestionCategorys[0].QuestionGroups
  await call('saveEmendbook', payload)

  const { total, rows } = await list()
  expect(total).toBeLessThan(46)
  expect(rows[0].QuestionGroups?.Question?.QuestionId).toBe(groups[0].Question?.QuestionId)
  expect(await call('getErrorHomepageCount?subjectId=1')).toMatchObject({
    totalCount: total,
    todayCorrectCount: 3 + groups.length,
  })
})
