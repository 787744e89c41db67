import type { Locator, Page } from 'playwright-core'
import { expect } from 'vitest'
import type { Save } from '../server/templates/sittings'
import { platform, screenOf } from './app'
import { groupOf, option, PLAYER, photograph, raisePanel } from './player'

/** By the numbers of their questions. A composition is answered with the ids of its photographs. */
export type Answers = Record<string, string>

interface Former {
  /** What this device shows. */
  shown: string
  /** What was last answered. Another device than that one learns of it once it is touched. */
  last: string
}

/** Gives the question in sight another answer, and returns it. `pick` draws one of a list. */
type Answer = (page: Page, former: Former, pick: <T>(list: readonly T[]) => T) => Promise<string>

export const MOST_PHOTOS = 3
/** Milliseconds. A second tap on an option that comes sooner is taken for a part of the first. */
const DOUBLE_TAP = 300

const listOf = (answer: string) => answer.split(',').filter(Boolean)
const textOf = (answers: unknown[]) => (answers.some(Boolean) ? answers.join() : '')

/** The other questions to a text are beside the one in sight. */
const inSight = (page: Page) => groupOf(page).locator('.question:not(.swiper-slide[inert] *), .writing-task')

/** Its number, and how many there are. */
export async function placeOf(page: Page) {
  const number = await inSight(page).locator('.question-number, b').first().innerText()
  const count = await screenOf(page, PLAYER).locator('.player-numbers').innerText()
  return [Number.parseInt(number, 10), Number(count.split('/')[1])]
}

const lettersOf = (page: Page) => inSight(page).locator('.option-letter').allInnerTexts()

const chooseOne: Answer = async (page, { shown }, pick) => {
  const [number, count] = await placeOf(page)
  const letter = pick((await lettersOf(page)).filter(other => other !== shown))
  await raisePanel(groupOf(page))
  await option(inSight(page), letter).tap()
  if (number < count) await expect.poll(async () => (await placeOf(page))[0]).toBe(number + 1)
  return letter
}

const chooseSeveral: Answer = async (page, { shown }, pick) => {
  const letter = pick(await lettersOf(page))
  await option(inSight(page), letter).tap()
  await page.waitForTimeout(DOUBLE_TAP)
  const others = listOf(shown).filter(other => other !== letter)
  return (shown.includes(letter) ? others : [...others, letter].sort()).join()
}

const type: Answer = async (page, { shown }, pick) => {
  const fields = await inSight(page).locator('input[type=text]').all()
  let texts: string[]
  do texts = fields.map(() => pick(['egg', 'libraries', '']))
  while (textOf(texts) === shown)
  for (const [index, field] of fields.entries()) await field.fill(texts[index])
  return textOf(texts)
}

/** On a bad network the app asks for another try, or the pupil taps the button once more. */
async function insist(page: Page, button: Locator, untilGone: Locator) {
  const next = page.getByRole('button', { name: '重试' }).or(button).last()
  while (await untilGone.count()) {
    await next.tap({ timeout: 500 }).catch(() => {})
    await untilGone.waitFor({ state: 'detached', timeout: 1000 }).catch(() => page.clock.fastForward(20_000))
  }
}

/** Returns the id of a new photograph, which is on its way. */
export async function sendPhotograph(page: Page) {
  const sent = async () => (await platform.received('/storage/')).filter(({ method }) => method === 'PUT')
  const before = (await sent()).length
  await photograph(page)
  await expect.poll(async () => (await sent()).length).toBe(before + 1)
  return (await sent())[before].path.replace(/.*\//, '')
}

export async function photographArrives(page: Page) {
  const tile = groupOf(page).locator('.tiles-under-way')
  await insist(page, tile, tile)
}

/** Adds a photograph, or takes one away. */
const changePhotographs: Answer = async (page, { last }, pick) => {
  const ids = listOf(last)
  if (ids.length < MOST_PHOTOS && (!ids.length || pick([true, true, false]))) {
    const id = await sendPhotograph(page)
    await photographArrives(page)
    return [...ids, id].join()
  }
  await page.getByText('拍照说明').tap()
  await expect.poll(async () => (await seen(page))[1]).toBe(last)
  const dropped = pick(ids)
  const tile = page.getByRole('listitem').filter({ has: page.locator(`[src*="${dropped}"]`) })
  await insist(page, tile.getByRole('button', { name: /^删除/ }), tile)
  return ids.filter(id => id !== dropped).join()
}

export const TESTS: Record<string, Answer> = {
  'Unit 6 单项选择': chooseOne,
  'Unit 6 多项选择': chooseSeveral,
  'Unit 6 词汇运用': type,
  '阅读理解：Our School Garden': chooseOne,
  '书面表达：给笔友的回信': changePhotographs,
}

/** The answers on the screen, as far as it is built. */
export const seen = (page: Page): Promise<Answers> =>
  screenOf(page, PLAYER)
    .locator('.question, .writing')
    .evaluateAll(questions =>
      Object.fromEntries(
        questions.map(question => {
          const letters = question.querySelectorAll('[aria-pressed="true"] .option-letter')
          const fields = question.querySelectorAll<HTMLInputElement>('input[type=text]')
          const photos = question.querySelectorAll<HTMLImageElement>('img[alt^="第"]')
          const answers = [
            ...[...letters].map(({ textContent }) => textContent),
            ...[...fields].map(({ value }) => value),
            ...[...photos].map(({ src }) => new URL(src).searchParams.get('resourceId') ?? 'no picture'),
          ]
          const number = question.querySelector('.question-number, .writing-task b')?.textContent ?? ''
          return [Number.parseInt(number, 10), answers.some(Boolean) ? answers.join() : '']
        }),
      ),
    )

/** What the server has of them. */
export const stored = ({ payload }: Save): Answers =>
  Object.fromEntries(
    payload.QuestionCategorys.flatMap(({ QuestionGroups }) => QuestionGroups)
      .flatMap(({ Questions }) => Questions)
      .map(({ questionNumber, UserResponse, BlankAnswers }) => {
        const letters = UserResponse.map(place => String.fromCharCode(64 + Number(place))).sort()
        // Some choices stand in both fields.
        const answers = letters.length ? letters : BlankAnswers
        return [questionNumber, textOf([...answers, ...(payload.ImageResourceUUIDList ?? [])])]
      }),
  )
