import { test } from 'vitest'
import { pageNews, unlearn } from '../scripts/browserNews.mjs'
import { openHome, screenOf } from './app'
import { groupOf, jumpTo, open, option, PRACTISED, pressKeys, REPORT, submit } from './player'

test('an old web view leads from the login to the report', async () => {
  const page = await openHome({
    storage: PRACTISED,
    prepare: visit => visit.addInitScript(unlearn, pageNews()),
  })
  await open(page, '第三章 课后练习')
  await option(groupOf(page), 'B').tap()
  await jumpTo(page, 3)
  await groupOf(page).locator('.formula').tap()
  await pressKeys(page, '英文字母', 'a', '默认键盘', '上标', '2', '完成')
  await submit(page)
  await screenOf(page, REPORT).getByText('答对 2/3').waitFor()
})
