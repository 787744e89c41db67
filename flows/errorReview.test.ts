import { afterAll, beforeEach, expect, test } from 'vitest'
import { screenOf, serveSources } from './app'
import { openPage, swipe } from './player'

const platform = await serveSources()
beforeEach(() => platform.reset())
afterAll(() => platform.close())

const REVIEW = 'pages/errorBook/testTemplate'
/** The first question on the second page of a list. */
const ROW_21 = { subjectId: 1, orderBy: 'answerDate', pageSize: 20, currentIndex: 20 }

test('a wrong question is looked at again, and then the one before it', async () => {
  const page = await openPage(platform, REVIEW, ROW_21)
  const review = screenOf(page, REVIEW)
  const question = review.locator('.player-pages > .swiper-wrapper > :not([inert])')
  await review.getByText('21/46').waitFor()
  await page.getByRole('button', { name: '新手引导，点击继续' }).tap()
  await question.getByRole('button', { name: '查看解析' }).tap()
  for (const name of ['我的作答', '正确答案', '题目解析', '题目属性'])
    await question.getByText(name).waitFor()

  await swipe(page, { x: 250 }, question)
  await review.getByText('20/46').waitFor()
  await question.getByRole('button', { name: '查看解析' }).waitFor()
  const heart = review.getByRole('button', { name: '收藏' })
  expect(await heart.getAttribute('aria-pressed')).toBe('false')
  await heart.tap()
  await page.goBack()
  await review.waitFor({ state: 'detached' })

  const [{ body }] = await platform.received('/isFavoured')
  expect(body).toMatchObject({ favoured: true, subjectId: 1 })
})
