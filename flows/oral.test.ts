import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { answerDialog, openHome, platform, readAlert, screenOf } from './app'
import { findHomework } from './findHomework.mjs'
import { CENTRE, groupOf, jumpTo, numbersOf, open, REPORT, saves, skip, speak, submit } from './player'
import { SEEN_GUIDES } from './seenGuides.mjs'

const READING = 'Unit 6 课文朗读'
const TALKING = 'Unit 6 口语大练兵'

const openMine = (permissions = ['microphone']) => openHome({ permissions, storage: SEEN_GUIDES })
const button = (page: Page, name: string) => groupOf(page).getByRole('button', { name })
const score = (page: Page) => groupOf(page).locator('.badge b')
const answers = async () =>
  (await saves('last'))[0].payload.QuestionCategorys[0].QuestionGroups.flatMap(({ Questions }) => Questions)

async function hear(page: Page, name: string) {
  await button(page, name).tap()
  const plays = () => button(page, name).getAttribute('aria-pressed')
  expect(await plays()).toBe('true')
  await expect.poll(plays).toBe('false')
  expect(await page.getByRole('alertdialog').count()).toBe(0)
}

test('words are heard, spoken, rated and uploaded; another device plays them in the review', async () => {
  await platform.set({ speech: [{ total_score: 4 }, { total_score: 1 }] })
  const page = await openMine()
  await open(page, READING)
  await button(page, '开始做题').tap()
  await button(page, '跳过音频').waitFor()
  await speak(page)
  await expect.poll(() => score(page).innerText()).toBe('89')
  await hear(page, '我的作答')
  await hear(page, '原声')

  await expect.poll(() => platform.received('/metadata')).toHaveLength(1)
  const [{ query }] = await platform.received('/metadata')
  const { resourceId } = query
  expect((await answers())[0]).toMatchObject({ OralScore: 89, RecordAudioResourceUUId: resourceId })

  await button(page, '下一题').tap()
  await expect.poll(() => numbersOf(page)).toBe('2')
  await speak(page)
  await expect.poll(() => score(page).innerText()).toBe('20')
  await submit(page)
  await screenOf(page, REPORT).waitFor()
  expect((await answers()).map(({ OralScore }) => OralScore)).toEqual([89, 20, -1, -1, -1, -1, -1, -1])

  const other = await openMine([])
  // A storage may let everybody play a sound, but no script read it.
  await other.route('**/trx/resource?*', route =>
    route.request().resourceType() === 'xhr' ? route.abort() : route.continue(),
  )
  await (await findHomework(other, READING)).tap()
  await screenOf(other, REPORT).getByRole('button', { name: '第1题' }).tap()
  await expect.poll(() => score(other).innerText()).toBe('89')
  await hear(other, '我的作答')
  await button(other, '下一题').tap()
  await expect.poll(() => numbersOf(other)).toBe('2')
})

test('questions to a recording make one score; without a network nothing is rated', async () => {
  const marks = [81, 36, 25]
  const rated = marks.map(score => ({ score }))
  await platform.set({ speech: [...rated, { error: 57352 }] })
  const page = await openMine()
  await open(page, TALKING)
  await button(page, '开始做题').tap()
  await jumpTo(page, 2)
  for (const _ of marks) await speak(page)
  await expect.poll(() => score(page).innerText()).toBe('67')
  await expect
    .poll(async () => (await answers()).map(({ OralScore }) => OralScore).slice(0, 4))
    .toEqual([-1, 90, 60, 50])

  await button(page, '重做本题').tap()
  await skip(page, '跳过音频')
  await speak(page)
  await page.getByText('网络状况不佳，无法批改…').waitFor()
  await answerDialog(page, '回头再来')
  await screenOf(page, CENTRE).waitFor()
  expect((await answers()).map(({ OralScore }) => OralScore).slice(0, 4)).toEqual([-1, 90, 60, 50])
})

test('a pupil who refuses the microphone is shown where to allow it', async () => {
  const page = await openMine([])
  await open(page, READING)
  await button(page, '开始做题').tap()
  await button(page, '提前结束准备').waitFor()
  expect(await readAlert(page)).toBe('必须打开录音权限哦！')
  const help = screenOf(page, 'pages/templates/component/article/oralRecordingSetting')
  await help.getByText('(错误码：20006)').waitFor()
  await help.getByRole('button', { name: '确定' }).tap()
  await screenOf(page, CENTRE).waitFor()
})
