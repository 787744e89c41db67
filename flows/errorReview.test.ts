import { expect, test } from 'vitest'
import { openHome, screenOf } from './app'
import { PRACTISED, swipe } from './player'

const REVIEW = 'pages/errorBook/testTemplate'

test('a wrong question is looked at again, then the one before it, and the list learns its heart', async () => {
  const page = await openHome({ storage: PRACTISED })
  await screenOf(page, 'pages/home').getByRole('button', { name: '错题本' }).tap()
  await page.getByRole('button', { name: '错题列表' }).tap()
  const rows = screenOf(page, 'pages/errorBook/app/mainErrorBook').locator('.wrong')
  await rows.nth(19).scrollIntoViewIfNeeded()
  await rows.nth(20).getByRole('button', { name: '点击查看全部' }).tap()

  const review = screenOf(page, REVIEW)
  const question = review.locator('.player-pages > .swiper-wrapper > :not([inert])')
  await review.getByText('21/46').waitFor()
  await question.getByRole('button', { name: '查看解析' }).tap()
  for (const name of ['我的作答', '正确答案', '题目解析', '题目属性'])
    await question.getByText(name).waitFor()

  // The list opened it on its second page; the first one comes now.
  await swipe(page, { x: 250 }, question)
  await review.getByText('20/46').waitFor()
  await question.getByRole('button', { name: '查看解析' }).waitFor()
  await review.getByRole('button', { name: '收藏', pressed: false }).tap()
  await page.goBack()
  await rows.nth(19).getByRole('button', { name: '收藏', pressed: true }).waitFor()
  expect(await rows.nth(20).getByRole('button', { name: '收藏', pressed: true }).count()).toBe(0)
})
