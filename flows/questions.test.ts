import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { SubmitQuestion } from '../src/templates/player/records'
import { platform, readAlert, screenOf } from './app'
import { groupOf, jumpTo, openTest, option, PLAYER, REPORT, saves, submit, swipe } from './player'

/** Answers by the number of their question. */
type Answers = Record<number, string>

/** How a kind of question is answered, and how its answers are read from the screen. */
interface Kind {
  answer(group: Locator): Promise<void>
  seen(group: Locator): Promise<Answers>
}

const seenOptions = async (group: Locator): Promise<Answers> =>
  Object.fromEntries(
    await group.locator('.question').evaluateAll(questions =>
      questions.map(question => {
        const letters = question.querySelectorAll('[aria-pressed="true"] .option-letter')
        const number = question.querySelector('.question-number')?.textContent
        return [Number.parseInt(number ?? '', 10), [...letters].map(letter => letter.textContent).join()]
      }),
    ),
  )

const options = (...letters: string[]): Kind => ({
  async answer(group) {
    for (const letter of letters) await option(group, letter).tap()
  },
  seen: seenOptions,
})

async function raisePanel(group: Locator) {
  const handle = group.getByRole('button', { name: '展开题目' })
  if (await handle.count()) await handle.tap()
}

/** One letter for each question: after a choice the next question comes by itself. */
const optionOfEach = (letters: string): Kind => ({
  async answer(group) {
    await raisePanel(group)
    for (const [index, letter] of [...letters].entries()) {
      const question = `.question-slider .swiper-slide:nth-child(${index + 1}):not([inert])`
      await option(group.locator(question), letter).tap()
    }
  },
  seen: seenOptions,
})

const fields = (group: Locator) => group.locator('input[type=text]')

const typeWords = (words: string[]) => async (group: Locator) => {
  await fields(group).first().tap()
  for (const [index, word] of words.entries()) {
    if (index) await group.page().keyboard.press('Enter')
    await group.page().keyboard.type(word)
  }
}

const seenWords = (group: Locator) =>
  fields(group).evaluateAll(inputs => inputs.map(input => (input as HTMLInputElement).value))

/** Several blanks in one question. */
const words = (...typed: string[]): Kind => ({
  answer: typeWords(typed),
  seen: async group => ({ [await firstNumber(group.page())]: (await seenWords(group)).join() }),
})

/** Every blank is a question. */
const wordOfEach = (...typed: string[]): Kind => ({
  answer: typeWords(typed),
  async seen(group) {
    const first = await firstNumber(group.page())
    return Object.fromEntries((await seenWords(group)).map((word, index) => [first + index, word]))
  },
})

/** In the order of the test: what its review says of the question that is shown when the group is checked. */
const KINDS: [name: string, kind: Kind, correct: string, own: string][] = [
  ['single choice', options('A'), 'A', 'A'],
  ['multiple choice', options('E', 'A', 'C'), 'ACE', 'ACE'],
  ['typed words', words('libraries', 'big'), 'libraries , bigger', 'libraries , big'],
  ['changed sentence', words('What’s', 'day'), "What's/What’s , weather", "What's , day"],
  ['first-letter article', wordOfEach('eautiful', 'able'), 'beautiful', 'beautiful'],
  ['gap-fill article', wordOfEach('road', 'off'), 'ways', 'road'],
  ['article with a word bank', wordOfEach('borrow', 'days'), 'borrow', 'borrow'],
  ['reading', optionOfEach('BACDB'), 'B', 'B'],
  ['cloze', optionOfEach('BADCA'), 'B', 'A'],
  ['word box', optionOfEach('ABDCE'), 'E', 'E'],
  ['sentence box', optionOfEach('ACBE'), 'D', 'E'],
  ['words for places', optionOfEach('CBDA'), 'A', 'A'],
  ['synonyms for places', optionOfEach('BDCB'), 'A', 'B'],
  ['sentences for places', optionOfEach('BAC'), 'A', 'C'],
  ['video', optionOfEach('BC'), 'A', 'C'],
  ['listening with blanks', words('egg', 'tea'), 'egg , milk', 'egg , tea'],
  ['listening with options', options('A'), 'B', 'A'],
  ['listening passage', optionOfEach('BAA'), 'A', 'A'],
  ['listening article', wordOfEach('Friday', 'ten'), 'Friday', 'Friday'],
]

/** After these the next group comes by itself. */
const GOES_ON = ['single choice', 'listening with options']

const numbers = (page: Page) => screenOf(page, PLAYER).locator('.player-numbers b').innerText()
const firstNumber = async (page: Page) => Number.parseInt(await numbers(page), 10)

async function toNextGroup(page: Page) {
  const before = await numbers(page)
  // Beside the questions: there the finger would move these.
  await swipe(
    page,
    { x: -250 },
    groupOf(page).locator('.single, .split-article, .media-audio, .video').first(),
  )
  await expect.poll(() => numbers(page)).not.toBe(before)
}

/** What a pupil would read in a stored answer. */
const written = ({ UserResponse, BlankAnswers }: SubmitQuestion) =>
  [...UserResponse.map(place => String.fromCharCode(64 + Number(place))).sort(), ...BlankAnswers].join()

/** Some saves on the way fail and some are slow: no answer may be lost by it. */
async function answerAll(page: Page) {
  for (const [index, [name, kind]] of KINDS.entries()) {
    const shown = await numbers(page)
    await kind.answer(groupOf(page))
    if (GOES_ON.includes(name)) {
      await expect.poll(() => numbers(page)).not.toBe(shown)
      continue
    }
    const fails = index % 4 === 1
    if (fails) await platform.fail('/saveTheAssessmentHomework', 500)
    if (index % 4 === 3) await platform.fail('/saveTheAssessmentHomework', 200, { delay: 1500 })
    if (index < KINDS.length - 1) await toNextGroup(page)
    if (fails) expect(await readAlert(page)).toBe('提交失败')
  }
}

/** Reads a group and leaves it where it can be checked: options are handed in below the last question. */
async function readGroup(page: Page, kind: Kind) {
  const answers = await kind.seen(groupOf(page))
  const last = (await numbers(page)).split('-')[1]
  if (!last || (await fields(groupOf(page)).count())) return answers
  await jumpTo(page, Number(last))
  await raisePanel(groupOf(page))
  return { ...answers, ...(await kind.seen(groupOf(page))) }
}

async function checkGroup(page: Page, name: string, correct: string, own: string) {
  await groupOf(page)
    .getByRole('button', { name: /^(单题|整篇)提交$/ })
    .tap()
  const review = await groupOf(page).locator(':is(.single, .swiper-slide:not([inert])) .review').innerText()
  const analysis = correct === own ? '答对了！' : '再想一想：'
  expect(review.replace(/\s+/g, ' '), name).toContain(
    ['正确答案', correct, '你的作答', own, '难度系数 解析', analysis].filter(Boolean).join(' '),
  )
}

test('what is handed in is what the pupil saw, for every kind of question', async () => {
  const page = await openTest('期末题型大练兵')
  await page.emulateMedia({ reducedMotion: 'reduce' })
  await answerAll(page)

  const seen: Answers = {}
  await jumpTo(page, 1)
  for (const [index, [name, kind, correct, own]] of KINDS.entries()) {
    Object.assign(seen, await readGroup(page, kind))
    // The check of the last group would hand in the whole test.
    if (index === KINDS.length - 1) break
    await checkGroup(page, name, correct, own)
    await toNextGroup(page)
  }
  await submit(page)
  await screenOf(page, REPORT).waitFor()

  const [{ payload }] = await saves('last')
  const received = payload.QuestionCategorys.flatMap(({ QuestionGroups }) => QuestionGroups)
    .flatMap(({ Questions }) => Questions)
    .map(question => [question.questionNumber, written(question)])
  expect(Object.fromEntries(received)).toEqual(seen)
}, 90_000)
