import { afterEach, expect, test, vi } from 'vitest'
import { h } from 'vue'
import { type ErrorBookParams, errorBookService } from '@/common-components/errorBookService'
import type { LaunchItem } from '@/common-components/homework/launchItem'
import { listen } from '@/core/broadcast'
import { notices } from '@/core/notices'
import { usePlatform } from '@/testing/platform'
import { texts } from '@/testing/seen'
import { openTestPage } from '@/testing/testPage'
import type { QuestionGroup } from '../player/records'
import testTemplate from './testTemplate.vue'
import type { ReviewedList } from './testTemplateController'

const platform = usePlatform()
let leave = () => {}
afterEach(() => {
  leave()
  notices.alerts.length = 0
})

const LIST: ErrorBookParams = {
  subjectId: 1,
  orderBy: 'answerDate',
  isCorrect: '',
  assessmentOwnerIdList: [],
  assessmentQuestionTaxonomyTypeList: [],
  questionTypeIdList: [],
  unitIdList: [],
  isFavoured: false,
}

async function rowsOf(params: ErrorBookParams, pageSize: number) {
  platform.signIn()
  const { data } = await errorBookService.requestErrorBookList<QuestionGroup>(params, 1, pageSize)
  return data
}

/** The list below has loaded as many rows as `pageSize` says. */
async function open(currentIndex: number, subjectId = 1, pageSize = 20) {
  const params = { ...LIST, subjectId }
  const data: ReviewedList = { params, currentIndex, pageSize, ...(await rowsOf(params, pageSize)) }
  const page = await openTestPage(platform, data as unknown as LaunchItem, () => h(testTemplate))
  leave = page.leave
  const slide = () => page.screen.querySelector('.player-pages > .swiper-wrapper > :not([inert])')
  return {
    ...page,
    find: (selector: string) => [...(slide()?.querySelectorAll<HTMLElement>(selector) ?? [])],
    turnHeart: () => page.tap('.heart'),
  }
}

test('a page of the list that does not come leaves the pupil at the question, and comes the next time', async () => {
  const page = await open(19)
  const isThere = () => vi.waitFor(() => expect(page.find('.question, .split, .media')).not.toEqual([]))
  await isThere()
  platform.fail('getErrorBookList', 500, { delay: 400 })
  await page.tap('.bar button', '下一题')
  await page.reaches('21/46')
  await vi.waitFor(() => expect(texts()).toEqual(['作业列表加载失败!']))
  await page.reaches('20/46')
  await page.tap('.bar button', '下一题')
  await page.reaches('21/46')
  await isThere()
})

test.each([
  ['a slow heart', { status: 200, delay: 200 }, [{ id: expect.any(Number), favoured: true }]],
  ['a refused heart', { status: 500, delay: 0 }, undefined],
])('%s: the list hears what holds, though the page has closed', async (_, { status, delay }, heard) => {
  const page = await open(1)
  const hear = vi.fn()
  const stop = listen('listNeedChange', hear)
  platform.fail('isFavoured', status, { delay })
  await page.turnHeart()
  page.leave()
  leave = () => {}
  await new Promise(wait => setTimeout(wait, delay + 100))
  expect(hear.mock.calls).toEqual(heard ? [[heard]] : [])
  stop()
})

test.each([
  ['a choice', 1, { GroupType: 1, type: 1 }, '.option-chosen'],
  ['typed words', 1, { GroupType: 1, type: 3 }, '.blank-text'],
  ['a formula', 2, { GroupType: 1, type: 4 }, '.formula annotation'],
])(
  '%s: what was answered shows only with the analysis',
  async (_, subjectId, { GroupType, type }, answer) => {
    const { rows } = await rowsOf({ ...LIST, subjectId }, 100)
    const place = rows.findIndex(
      row => row.QuestionGroups?.GroupType === GroupType && row.questionTypeId === type,
    )
    const page = await open(place, subjectId, 100)
    await vi.waitFor(() => expect(page.find('.check .button')).toHaveLength(1))
    const answers = () =>
      page.find(answer).filter(({ textContent }) => textContent?.replace('\\displaystyle', '').trim())
    for (const option of page.find('.option')) option.click()
    expect(answers()).toEqual([])
    page.find('.check .button')[0].click()
    await vi.waitFor(() => expect(answers()).not.toEqual([]))
    expect(page.find('.review dt').map(({ textContent }) => textContent)).toContain('我的作答')
  },
)
