import { test } from 'vitest'
import { pageNews, unlearn } from '../scripts/browserNews.mjs'
import { answerDialog, openHome, screenOf } from './app'
import {
  CENTRE,
  groupOf,
  jumpTo,
  open,
  option,
  PRACTISED,
  photograph,
  photosIn,
  pressKeys,
  REPORT,
  speak,
  submit,
} from './player'

const openOld = (...permissions: string[]) =>
  openHome({
    storage: PRACTISED,
    permissions,
    prepare: visit => visit.addInitScript(unlearn, pageNews()),
  })

test('an old web view leads from the login to the report', async () => {
  const page = await openOld()
  await open(page, '第三章 课后练习')
  await option(groupOf(page), 'B').tap()
  await jumpTo(page, 3)
  await groupOf(page).locator('.formula').tap()
  await pressKeys(page, '英文字母', 'a', '默认键盘', '上标', '2', '完成')
  await submit(page)
  await screenOf(page, REPORT).getByText('答对 2/3').waitFor()
})

test('it records, and takes photographs', async () => {
  const page = await openOld('microphone')
  await open(page, 'Unit 6 课文朗读')
  await groupOf(page).getByRole('button', { name: '开始做题' }).tap()
  await speak(page)
  await groupOf(page).getByText('95', { exact: true }).waitFor()
  await page.goBack()
  await answerDialog(page, '确定')
  await screenOf(page, CENTRE).waitFor()

  await open(page, '书面表达：给笔友的回信')
  await photograph(page)
  await photosIn(page).waitFor()
})
